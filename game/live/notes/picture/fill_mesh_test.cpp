#include "game/live/notes/picture/fill_mesh.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

namespace Live {
TEST(FillMeshTest, CoversTheWholeView) {
  const Ref<Mesh> mesh = FillMesh::Data();
  EXPECT_EQ(mesh, FillMesh::Data());
  const auto& corners = mesh->positions;
  for (size_t i = 0; i < 3; ++i) EXPECT_EQ(vec2(mesh->uv[0][i]), (vec2(corners[i]) + vec2(1)) / 2.0f);
  EXPECT_EQ(vec2(corners[1] + corners[2]) / 2.0f, vec2(1)) << "the long side only touches the view";
}
TEST(FillMeshTest, MakesCirclesThatClose) {
  const std::vector<vec2> circle = FillMesh::SetCircleSettings({3, 4}, 2);
  EXPECT_NEAR(glm::distance(circle.front(), circle.back()), 0, 1e-4f);
  for (const vec2& point : circle) EXPECT_NEAR(glm::distance(point, {3, 4}), 2, 1e-4f);
}
}  // namespace Live
