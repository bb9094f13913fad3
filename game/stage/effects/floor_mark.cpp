#include "game/stage/effects/floor_mark.h"

namespace Live {
REGISTER(FloorMark)

RefList<FloorMark>& FloorMark::All() {
  static RefList<FloorMark> all;
  return all;
}
void FloorMark::OnEnable() { All().Add(this); }
void FloorMark::OnDisable() { All().Remove(this); }

void FloorMark::Awake() {
  MeshRenderer::Awake();
  isVisible = false;  // for cameras
  disc_ = Own(new Mesh);
  constexpr float side = 0.4142136f;  // half of it; an octagon around the light has a sixth less to draw than a square
  disc_->positions = {{-1, 0, -side}, {-1, 0, side}, {-side, 0, 1}, {side, 0, 1},
                      {1, 0, side},   {1, 0, -side}, {side, 0, -1}, {-side, 0, -1}};
  disc_->triangles = {{0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 7}};
  disc_->Changed();
  mesh = disc_;
  materials = {BuiltIn<Material>("stages/floor-mark")};
}

void FloorMark::Show(const vec3& position, const vec3& direction, vec2 halfSize, const Color& color) {
  isLit = vec3(color) != vec3(0);
  if (!isLit) return;
  GameObject& object = *Object();
  object.SetPosition({position.x, 0, position.z});
  object.SetRotation(LookAlong({direction.x, 0, direction.z}));
  object.localScale = {halfSize.y, 1, halfSize.x};
  OwnMaterial().Set("_Color", color);
}
}  // namespace Live
