// The folder that the resource server serves: each file under its hashed name, in the form in which the game stores it.
#pragma once

#include "game/resources/file_manager.h"
#include "tools/pack/package.h"
#include "tools/pack/served.h"

namespace pack {
using FileRows = std::vector<Live::LIVE_ServerAssetData>;

class Stored {
 public:
  Stored(std::string folder, std::string password) : folder_(std::move(folder)), password_(std::move(password)) {}

  // Writes one, whose assets are in `package` if it is a bundle, and returns its rows in the list: a cue sheet has two.
  // Throws when it cannot be made.
  FileRows Write(const std::string& key, const ServedFile& file, const Package& package) const;
  bool ReadEntries(const std::string& key, Package& into) const;  // of a bundle that it has written
  void AddSame(FileRows& rows) const;                             // what shares one of these files
  void AddPackages(FileRows& rows) const;                         // of small files that come together
  void WriteList(const FileRows& rows) const;                     // and removes what is not in it
  bool HasList() const;                                           // and nothing else is to be shared since
  bool HasAll(const FileRows& rows) const;
  std::string StatePath() const { return folder_ + "/packed.json"; }  // for the packer's own notes

 private:
  std::string PathOf(const std::string& key) const;
  Live::LIVE_ServerAssetData RowOf(const std::string& key, int first) const;
  std::string ListPath() const;
  void WriteText(const std::string& source, const std::string& path) const;
  void WriteMade(const std::string& text, const std::string& path) const;
  void WriteMessages(const std::vector<std::string>& sources, const std::string& path) const;
  std::string folder_, password_;
};

// The picture, cut out and scaled as its rule says. Throws when it cannot be made.
struct PictureFile MakePicture(const std::string& source, const ServedRule& rule);
}  // namespace pack
