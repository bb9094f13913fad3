// The dancers in the light of a lamp: their distances in its cone, in a small picture that is drawn from the
// lamp. With it, beams and spots on the floor have the shadows of dancers. Quality 3 only.
#pragma once

#include <glm/mat4x4.hpp>

#include "engine/renderer.h"

namespace Live {
using namespace engine;
class LightMapVolume;

class LightShaft {
 public:
  void Draw(const LightMapVolume& lamp);
  void ShowTo(Material& material) const;  // "beam" or "floor-mark"
  void Forget(Material& material) const;

 private:
  Own<Texture> distances_;
  Own<Material> figure_;
  mat4 toLamp_{1};  // x and y: the place in the picture, times z, the distance in lengths of the cone
};
}  // namespace Live
