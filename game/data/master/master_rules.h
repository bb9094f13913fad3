// Rules that the master data has to keep, besides its columns. The game relies on them.
#pragma once

#include <string_view>

namespace Live {
// True for a row that keeps all rules of its table.
bool KeepsRules(std::string_view table, const void* row);
}  // namespace Live
