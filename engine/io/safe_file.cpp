#include "engine/safe_file.h"

#include <filesystem>

#include "engine/cipher.h"
#include "engine/files.h"
#include "engine/io/new_file.h"
#include "engine/job.h"
#include "engine/log.h"

namespace engine {
// Behind the contents stands a line with their hash.
static constexpr size_t sumSize = 41;
static std::string WithSum(std::string_view bytes) { return std::string(bytes) + '\n' + Cipher::Sha1(bytes); }

struct SafeFile::Copy {
  State state = State::Missing;
  bool hasSum = false;
  std::string bytes;
};

SafeFile::SafeFile(std::string path, int rights, std::function<bool(const std::string&)> isValid)
    : path_(std::move(path)), mirror_(path_ + "2"), rights_(rights), isValid_(std::move(isValid)) {}

SafeFile::Copy SafeFile::Look(const std::string& path) const {
  std::error_code ignored;
  if (std::filesystem::status(path, ignored).type() == std::filesystem::file_type::not_found) return {};
  std::optional<std::string> text = Files::Read(path);
  if (!text) return {.state = State::Unreadable};
  if (text->size() >= sumSize) {
    const std::string bytes = text->substr(0, text->size() - sumSize);
    if (WithSum(bytes) == *text) return {State::Whole, true, bytes};
  }
  if (isValid_ && isValid_(*text)) return {State::Whole, false, std::move(*text)};
  return {.state = State::Damaged};
}

SafeFile::State SafeFile::Read(std::string& bytes) {
  AwaitWrites();
  Copy main = Look(path_), mirror = Look(mirror_);
  const auto is = [&](State state) { return main.state == state || mirror.state == state; };
  state_ = is(State::Whole)        ? State::Whole
           : is(State::Unreadable) ? State::Unreadable
           : is(State::Damaged)    ? State::Damaged
                                   : State::Missing;
  if (state_ == State::Damaged) LogError("{0} is damaged, and there is no copy to restore it from", path_);
  if (state_ != State::Whole) return state_;

  // After a write that was interrupted the copies differ, and the main file counts.
  const bool isMain = main.state == State::Whole && (main.hasSum || !mirror.hasSum);
  const Copy& good = isMain ? main : mirror;
  const std::string text = WithSum(good.bytes);
  for (const Copy* copy : {&main, &mirror}) {
    if (copy->state == State::Unreadable || (copy->hasSum && copy->bytes == good.bytes)) continue;
    const std::string& path = copy == &main ? path_ : mirror_;
    if (copy->state == State::Damaged) LogError("{0} was damaged and is restored from its copy", path);
    WriteCopy(path, text);
  }
  bytes = good.bytes;
  return state_;
}

static bool WriteFile(const std::string& path, int rights, const std::string& text, bool mustLast = true) {
  NewFile file(path);
  if (file.Open(rights) && file.Write(text) && file.Finish(mustLast)) return true;
  LogError("{0} cannot be written: {1}", path, file.Reason());
  return false;
}

bool SafeFile::WriteCopy(const std::string& path, const std::string& text) const {
  return WriteFile(path, rights_, text);
}

// Does not wait for the disk.
bool SafeFile::Write(std::string_view bytes) {
  if (state_ == State::Unreadable) {
    LogError("{0} cannot be read and is not overwritten", path_);
    return false;
  }
  if (state_ == State::Damaged)
    for (const std::string& path : {path_, mirror_})
      if (Files::Exists(path)) Files::Move(path, path + ".broken");
  // The main file survives the end of the program, but maybe not a power failure. Until that is certain of the mirror,
  // for which another thread waits, the mirror has the old contents.
  const std::string text = WithSum(bytes);
  if (!WriteFile(path_, rights_, text, false)) return false;
  state_ = State::Whole;
  WriteLater([path = mirror_, rights = rights_, text] { WriteFile(path, rights, text); });
  return true;
}

bool SafeFile::Remove() {
  AwaitWrites();
  if (!Files::Remove(mirror_) || !Files::Remove(path_)) return false;
  state_ = State::Missing;
  return true;
}
}  // namespace engine
