// What all packages together offer to those that refer to it.
#pragma once

#include <map>

#include "tools/pack/package.h"

namespace pack {
class Names {
 public:
  void Add(const std::string& name, const Package& package) { packages_[name] = &package; }
  struct Found {
    std::string package;
    const Package::Entry* entry = nullptr;  // none: there is no such thing
  };
  // What "@look/parts/panel" means when the package `from` says so. An empty kind is any.
  Found Find(const std::string& from, std::string_view path, std::string_view kind = {}) const;
  std::string All() const;  // another text when something is new, has gone, or is a changed template

 private:
  const Package::Entry* EntryOf(const std::string& package, std::string_view name, std::string_view kind) const;
  std::map<std::string, const Package*> packages_;
};
std::string Lower(std::string_view text);
inline constexpr const char* kPackedList = "packed.json";  // beside packed files: what they were made from

// Adds all packed files below `folder`. Their entries are read into `packages`, which has to outlive the names.
void AddPacked(const std::string& folder, std::map<std::string, Package>& packages, Names& names);

// Finds the mistakes in the documents of packages, and what these need. Main thread only.
void CheckAll(const std::vector<std::pair<std::string, Package*>>& packages, const Names& names);
}  // namespace pack
