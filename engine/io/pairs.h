// A small file of key-value pairs. Every change writes the whole file.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"

namespace engine {
class Pairs {
 public:
  explicit Pairs(std::string path, int rights = 0644);
  std::optional<std::string> Get(std::string_view name) const;
  bool Set(std::string_view name, std::string_view text);
  bool Remove(std::string_view name);

 private:
  struct Pair {
    std::string name, text;
    FIELDS(Pair, name, text)
  };
  bool Save(std::vector<Pair> pairs);
  std::string path_;
  int rights_;
  std::vector<Pair> pairs_;
};
}  // namespace engine
