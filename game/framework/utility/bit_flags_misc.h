// Several flags in one number, or in one value of an enumeration.
#pragma once

#include <type_traits>
#include <vector>

#include "engine/fields.h"

namespace VX::Common::BitFlagsMisc {
template <class T>
concept Flags = std::is_enum_v<T>;

// Whether all that are searched are set; with OR, those of one of them.
inline bool Search(int container, int search) { return (container & search) == search; }
inline int Add(int container, const std::vector<int>& values) {
  for (const int value : values) container |= value;
  return container;
}
inline int Remove(int container, const std::vector<int>& values) { return container & ~Add(0, values); }
inline bool SearchAND(int container, const std::vector<int>& search) { return Search(container, Add(0, search)); }
inline bool SearchOR(int container, const std::vector<int>& search) {
  for (const int value : search)
    if (Search(container, value)) return true;
  return false;
}

template <Flags T> bool Search(T container, T search) { return Search(int(container), int(search)); }
template <Flags T> bool SearchAND(T container, const std::vector<T>& search) {
  for (const T value : search)
    if (!Search(container, value)) return false;
  return true;
}
template <Flags T> bool SearchOR(T container, const std::vector<T>& search) {
  for (const T value : search)
    if (Search(container, value)) return true;
  return false;
}
template <Flags T> bool IsEnableAll(T container) {
  for (const auto& [name, value] : NamesOf(T()).all)
    if (!Search(int(container), value)) return false;
  return true;
}
template <Flags T> bool IsDisableAll(T container) { return !int(container); }
}  // namespace VX::Common::BitFlagsMisc
