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
  // A picture of the light, bright where it shines.
  void SetShape(Ref<Texture> shape) { OwnMaterial().Set("_ShapeTex", shape); }
  // The outline of the floor, where all marks end: points with the distance towards the audience, and half the width
  // there. Without points they end nowhere.
  static void SetFloor(const std::vector<vec2>& outline);
  void Awake() override;
  static Ref<FloorMark> Make(Ref<GameObject> parent, float height);

 private:
  Own<Mesh> disc_;
  float height_ = 0;
};
}  // namespace Live
