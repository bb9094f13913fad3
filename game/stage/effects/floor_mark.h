// The light of a lamp on the floor: a soft disc, or a picture. It is not drawn on the floor itself, see FloorLights.
#pragma once

#include "engine/ref_list.h"
#include "engine/renderer.h"

namespace Live {
using namespace engine;

class FloorMark : public MeshRenderer {
  FIELDS_OF(FloorMark, MeshRenderer)

 public:
  // halfSize.x is measured along `direction`, halfSize.y across it. Black is no light.
  void Show(const vec3& position, const vec3& direction, vec2 halfSize, const Color& color);
  // A picture of the light, bright where it shines.
  void SetShape(Ref<Texture> shape) { OwnMaterial().Set("_ShapeTex", shape); }
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  static RefList<FloorMark>& All();
  bool isLit = false;

 private:
  Own<Mesh> disc_;
};
}  // namespace Live
