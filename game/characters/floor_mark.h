// A soft disc on the floor: a shadow, or the light of a lamp.
#pragma once

#include "engine/renderer.h"

namespace Live {
using namespace engine;

class FloorMark : public MeshRenderer {
  FIELDS_OF(FloorMark, MeshRenderer)

 public:
  // Its half axes lie along `along` and across it. Light is added, darkness has only alpha.
  void Show(const vec3& at, const vec3& along, vec2 halfSize, const Color& color);
  void Awake() override;
  static Ref<FloorMark> Make(Ref<GameObject> parent, float height);

 private:
  Own<Mesh> disc_;
  float height_ = 0;
};
}  // namespace Live
