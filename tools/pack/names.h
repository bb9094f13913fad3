// What all packages together offer to those that refer to it.
#pragma once

#include <map>

#include "tools/pack/package.h"

namespace pack {
class Names {
 public:
  void Add(const std::string& package, const Package& with);
  // The package that "@look/parts/panel" means when `from` says so; none when nothing of that kind is there. An empty
  // kind is any.
  std::string Find(const std::string& from, std::string_view path, std::string_view kind = {}) const;
  std::string All() const;

 private:
  bool Has(const std::string& package, std::string_view name, std::string_view kind) const;
  std::map<std::string, std::vector<std::pair<std::string, std::string>>> packages_;  // kind and name of each entry
};
std::string Lower(std::string_view text);

// Finds what the entries of a package refer to, and says where something is missing.
void CheckReferences(const std::string& name, Package& package, const Names& names);
}  // namespace pack
