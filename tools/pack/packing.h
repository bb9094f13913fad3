// All of content/ at once.
#pragma once

#include <set>
#include <string>
#include <vector>

namespace pack {
// Both make the packed files below `out` that belong to the sources in the current folder, and say how many that were.
// What has not changed is left alone, what has lost its source goes.

// What comes with the program. `only`: those whose names begin so. `game`: what was packed of the game, which `out`
// then has as links; documents may refer to it.
size_t PackAll(const std::string& out, const std::vector<std::string>& only = {}, const std::string& game = {});
// What the resource server offers, with the list that the game downloads first. Its documents may refer to what is
// packed in `builtIn`.
size_t ServeAll(const std::string& out, const std::string& builtIn);
// The tables that the game looks things up in, as one database. False: it is as it was.
bool ServeTables(const std::string& out);
inline constexpr const char* kMasterFolder = "master";  // where they stand
// "screens/home.scene.json:12: there is no @look/parts/panl". They are forgotten then.
std::set<std::string> TakeMistakes();
}  // namespace pack
