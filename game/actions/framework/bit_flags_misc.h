// Sets of flags in an int or in an enumeration.
#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

#include "engine/fields.h"

namespace VX::Common::BitFlagsMisc {
template <class T>
concept Flags = std::is_same_v<T, int> || std::is_enum_v<T>;

// Search and SearchAND return true if the container has all of the flags, SearchOR if it has at least one of them.
template <Flags T> bool Search(T container, T search) { return (int(container) & int(search)) == int(search); }
template <Flags T> bool SearchAND(T container, const std::vector<T>& search) {
  return std::all_of(search.begin(), search.end(), [=](T one) { return Search(container, one); });
}
template <Flags T> bool SearchOR(T container, const std::vector<T>& search) {
  return std::any_of(search.begin(), search.end(), [=](T one) { return Search(container, one); });
}

inline int Add(int container, const std::vector<int>& values) {
  for (const int value : values) container |= value;
  return container;
}
inline int Remove(int container, const std::vector<int>& values) { return container & ~Add(0, values); }

template <Flags T> bool IsEnableAll(T container) {
  for (const auto& [name, value] : NamesOf(T()).all)
    if (!Search(int(container), value)) return false;
  return true;
}
template <Flags T> bool IsDisableAll(T container) { return !int(container); }
}  // namespace VX::Common::BitFlagsMisc
