// Rules that the master data has to keep, besides its columns. The game relies on them.
#pragma once

#include <string>
#include <string_view>

namespace Live {
// What is wrong with the numbers of a row; empty: nothing is. The packer tells it to authors.
std::string FlawOf(std::string_view table, const void* row);
// Whether the game can use the row. A song that is left out takes its charts along.
bool KeepsRules(std::string_view table, const void* row);
}  // namespace Live
