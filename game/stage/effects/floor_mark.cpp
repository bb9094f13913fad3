#include "game/stage/effects/floor_mark.h"

namespace Live {
REGISTER(FloorMark)

void FloorMark::Awake() {
  MeshRenderer::Awake();
  disc_ = Own(new Mesh);
  disc_->positions = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
  disc_->triangles = {{0, 1, 2, 0, 2, 3}};
  disc_->Changed();
  mesh = disc_;
  materials = {BuiltIn<Material>("stages/floor-mark")};
}

Ref<FloorMark> FloorMark::Make(Ref<GameObject> parent, float height) {
  const Ref<FloorMark> mark = GameObject::Make("FloorMark", parent)->Add<FloorMark>();
  mark->height_ = height;
  return mark;
}

void FloorMark::Show(const vec3& position, const vec3& direction, vec2 halfSize, const Color& color) {
  isVisible = color != kClear;
  if (!isVisible) return;
  GameObject& object = *Object();
  object.SetPosition({position.x, height_, position.z});
  object.SetRotation(LookAlong({direction.x, 0, direction.z}));
  object.localScale = {halfSize.y, 1, halfSize.x};
  OwnMaterial().Set("_Color", color);
}
}  // namespace Live
