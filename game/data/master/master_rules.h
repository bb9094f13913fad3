// What the game relies on in the master data, besides its columns.
#pragma once

#include <string_view>

namespace Live {
// True for a row that keeps all rules of its table.
bool KeepsRules(std::string_view table, const void* row);
}  // namespace Live
