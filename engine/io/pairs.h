// A small file of key-value pairs. Every change writes the whole file.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "engine/safe_file.h"

namespace engine {
class Pairs {
 public:
  explicit Pairs(std::string path, int rights = 0644);
  // Tries again to read a file that could not be read before. Until then the pairs are unknown, and none can be
  // changed.
  SafeFile::State State();
  std::optional<std::string> Get(std::string_view name);
  bool Set(std::string_view name, std::string_view text);
  bool Remove(std::string_view name);

 private:
  struct Pair {
    std::string name, text;
    FIELDS(Pair, name, text)
  };
  bool Save(std::vector<Pair> pairs);
  SafeFile file_;
  SafeFile::State state_ = SafeFile::State::Unreadable;
  std::vector<Pair> pairs_;
};
}  // namespace engine
