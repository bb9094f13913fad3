// Packs the whole folder content/.
#pragma once

#include <string>
#include <vector>

namespace pack {
// Both pack the sources in the current folder to files below `out`, and return the number of written files. Unchanged
// files are skipped, and files without a source are deleted.

// Packs the files that come with the program. `only`: just those whose names begin with it. `game`: the packed files of
// the game, which are linked into `out`, so that documents can refer to them.
size_t PackAll(const std::string& out, const std::vector<std::string>& only = {}, const std::string& game = {});
// Packs the files of the resource server, and the list that the game downloads first. Their documents can refer to the
// packed files in `builtIn`, where a list tells which of these the server has, too.
size_t ServeAll(const std::string& out, const std::string& builtIn);
// Packs the master tables into one database. False: it has not changed.
bool ServeTables(const std::string& out);
inline constexpr const char* kMasterFolder = "master";     // the folder of the tables
inline constexpr const char* kPackedList = "packed.json";  // what the packer knows about the packed files beside it
}  // namespace pack
