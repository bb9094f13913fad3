#include "game/live/notes/picture/fill_mesh.h"

#include <cmath>

namespace Live {
Ref<Mesh> FillMesh::Data() {
  static Own<Mesh>& mesh = *new Own<Mesh>;
  if (mesh) return mesh;
  mesh = Own(new Mesh);
  mesh->positions = {{-1, -1, 0.5f}, {-1, 3, 0.5f}, {3, -1, 0.5f}};
  mesh->uv[0] = {{0, 0, 0, 0}, {0, 2, 0, 0}, {2, 0, 0, 0}};
  mesh->triangles = {{0, 1, 2}};
  mesh->Changed();
  return mesh;
}
std::vector<vec2> FillMesh::SetCircleSettings(vec2 middle, float radius) {
  constexpr int pieces = 32;
  std::vector<vec2> path;
  for (int i = 0; i <= pieces; ++i) {
    const float angle = float(i) / pieces * 6.2831853f;
    path.push_back(middle + radius * vec2(std::cos(angle), std::sin(angle)));
  }
  return path;
}
}  // namespace Live
