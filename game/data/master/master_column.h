// Matches the column names of the master data file with members: `reward_id1` is RewardId1.
#pragma once

#include <algorithm>

#include "engine/fields.h"

namespace Live {
inline const engine::Field* FieldOfColumn(const engine::Table& table, std::string_view column) {
  const auto isSame = [&](const engine::Field& field) {
    size_t at = 0;
    for (const char c : column)
      if (c != '_' && (at == field.name.size() || (field.name[at++] | 0x20) != (c | 0x20))) return false;
    return at == field.name.size();
  };
  const auto found = std::ranges::find_if(table.fields, isSame);
  return found == table.fields.end() ? nullptr : &*found;
}
}  // namespace Live
