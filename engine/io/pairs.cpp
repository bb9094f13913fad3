#include "engine/io/pairs.h"

#include <algorithm>

namespace engine {
Pairs::Pairs(std::string path, int rights)
    : file_(std::move(path), rights, [](const std::string& text) {
        std::vector<Pair> pairs;
        return FromJson(text, pairs);
      }) {}

SafeFile::State Pairs::State() {
  if (state_ != SafeFile::State::Unreadable) return state_;
  std::string text;
  state_ = file_.Read(text);
  if (state_ == SafeFile::State::Whole && !FromJson(text, pairs_)) state_ = SafeFile::State::Damaged;
  return state_;
}

std::optional<std::string> Pairs::Get(std::string_view name) {
  State();
  const auto found = std::find_if(pairs_.begin(), pairs_.end(), [&](const Pair& pair) { return pair.name == name; });
  return found == pairs_.end() ? std::nullopt : std::optional(found->text);
}

bool Pairs::Set(std::string_view name, std::string_view text) {
  State();
  std::vector<Pair> pairs = pairs_;
  const auto found = std::find_if(pairs.begin(), pairs.end(), [&](const Pair& pair) { return pair.name == name; });
  if (found == pairs.end()) pairs.push_back({std::string(name), std::string(text)});
  else if (found->text == text) return true;
  else found->text = text;
  return Save(std::move(pairs));
}

bool Pairs::Remove(std::string_view name) {
  State();
  std::vector<Pair> pairs = pairs_;
  return !std::erase_if(pairs, [&](const Pair& pair) { return pair.name == name; }) || Save(std::move(pairs));
}

bool Pairs::Save(std::vector<Pair> pairs) {
  const std::string text = ToJson(pairs);
  if (std::vector<Pair> same; !FromJson(text, same))
    return false;  // text that is not UTF-8 would make the whole file unreadable
  if (!file_.Write(text)) return false;
  state_ = SafeFile::State::Whole;
  pairs_ = std::move(pairs);
  return true;
}
}  // namespace engine
