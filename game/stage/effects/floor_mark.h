// A soft disc on the floor, like the light of a lamp.
#pragma once

#include "engine/renderer.h"

namespace Live {
using namespace engine;

class FloorMark : public MeshRenderer {
  FIELDS_OF(FloorMark, MeshRenderer)

 public:
  // halfSize.x is measured along `direction`, halfSize.y across it. A color without alpha lights the floor, black
  // with alpha darkens it.
  void Show(const vec3& position, const vec3& direction, vec2 halfSize, const Color& color);
  void Awake() override;
  static Ref<FloorMark> Make(Ref<GameObject> parent, float height);

 private:
  Own<Mesh> disc_;
  float height_ = 0;
};
}  // namespace Live
