// The entries of a packed file.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

namespace pack {
class Package {
 public:
  // `about` is JSON. A reference to another entry of the package is "@" and its name.
  void Add(std::string_view kind, std::string_view name, std::string_view about, std::string_view bytes);
  // Adds a separate file beside the packed one: for sound/home.cues.json, ".bank" becomes sound/home.bank.
  void AddFile(std::string_view ending, std::string_view bytes);
  std::string Bytes() const;                  // the packed file, without the files of AddFile
  bool Write(const std::string& path) const;  // atomic; an identical file is not touched
  bool ReadEntries(const std::string& path);  // without their bytes
  bool ReadEntries(std::istream& packed);

  struct Entry {
    std::string kind, name, about, bytes, source;
  };
  const std::vector<Entry>& Entries() const { return entries_; }
  std::vector<Entry>& Entries() { return entries_; }
  struct File {
    std::string ending, bytes;
  };
  const std::vector<File>& Files() const { return files_; }

  std::string source;                             // the file that is being imported, below content/
  std::vector<std::string> needs;                 // other packages that this one refers to
  std::vector<std::string> packedNeeds;           // those of the packed file from which the entries were read
  const std::set<std::string>* others = nullptr;  // files in its folder that do not belong to it

 private:
  std::vector<Entry> entries_;
  std::vector<File> files_;
};
}  // namespace pack
