#include "engine/program/tree.h"

#include <cstdio>

#include "engine/core/core.h"

namespace engine {
static void Print(const GameObject& object, size_t depth) {
  const vec3 place = object.Position();
  std::string line(depth * 2, ' ');
  line += Format("{0}  {1:0.##} {2:0.##} {3:0.##}", object.name, place.x, place.y, place.z);
  const vec2 size = object.Area().size;
  if (size != vec2(0)) line += Format("  {0:0.#} x {1:0.#}", size.x, size.y);
  std::string components;
  for (const auto& component : object.GetAll<Component>()) {
    components += components.empty() ? "  " : ", ";
    components += Core::NameOf(*component);
    if (!component->IsEnabled()) components += " (off)";
  }
  line += components;
  if (!object.IsActive()) line += "  hidden";
  std::puts(line.c_str());
  for (const auto& child : object.Children()) Print(*child, depth + 1);
}

void PrintTree() {
  for (const auto& root : World::Roots()) Print(*root, 0);
  std::fflush(stdout);
}
}  // namespace engine
