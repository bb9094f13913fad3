// Counts living objects, to find leaks.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/world.h"

namespace engine {
// All objects, components, tasks and assets. Each takes a row in the table of lives, and the free rows are used before
// new ones; so enough new things show how many rows the others have.
inline int LivingThings() {
  constexpr int many = 50'000;
  World::Step();
  std::vector<Own<Thing>> some;
  uint32_t last = 0;
  for (int i = 0; i < many; ++i) last = std::max(last, some.emplace_back(new Thing)->CurrentLife().row);
  return int(last) + 1 - many;
}
}  // namespace engine
