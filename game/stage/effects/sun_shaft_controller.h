// A source of light, like a low sun or a lighthouse. It stands at its object, whose scale is the radius of its glow.
// From quality 3 on, rays go from it through the picture: SunRays draws them. Disabled, it is off.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class SunShaftController : public MeshRenderer {
  FIELDS_OF(SunShaftController, MeshRenderer)

 public:
  Color color{1};  // alpha and intensity multiply each other
  float intensity = 1;
  float backColorRate = 0.2f;                // how much of the picture behind colors the rays
  float scaleRate = 0.1f;                    // how far the rays reach
  static Ref<SunShaftController> Shining();  // the one to draw: enabled, with a color. None: there is none
  bool Shines() const;

  void Awake() override;
  void OnEnable() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  Own<Mesh> disc_;
};

// Belongs to the camera of a stage, before the component that finishes the picture.
class SunRays : public Component {
  FIELDS_OF(SunRays, Component)

 public:
  void Awake() override;

 private:
  void Draw(Camera& camera);
  Own<Texture> light_, rays_;
  Own<Material> material_;
};
}  // namespace Live
