// Finishes the picture of a stage: blurs the distance, lets lights glow and grades the colors, as the
// RenderSceneParameter says. Shaders write the intensity of the glow into alpha, so faces and clothes stay sharp. With
// quality 0 and 1 the camera draws straight to the screen, unless a screen of the stage shows what it sees.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class RenderCameraFix3D : public Component {
  FIELDS_OF(RenderCameraFix3D, Component, strength_)

 public:
  // The picture of the last frame for the screens of the stage, in a quarter or an eighth of its size, from quality 1
  // on. There it is only made while somebody asks for it, so the first answer is none.
  static Ref<Texture> BackScreen(bool isHighQuality);
  // Whether a part of the box may be in the picture, or in its mirror on the floor.
  static bool Sees(const Bounds& box);
  void Awake() override;
  // The textures follow the size of the screen and the chosen quality.
  void LateUpdate() override;

 private:
  void Finish();
  void ShowOnScreens();
  void Prepare();
  void SoftenBehind(float distance);
  void BlurFar();
  void BlurNear();
  void Cover(Ref<Texture> blurred, float distance, int pass);
  void Blur(Ref<Texture> picture, Ref<Texture> other, std::initializer_list<float> reaches);
  float strength_ = 0.8f;
  Ref<Camera> camera_;
  static inline Ref<RenderCameraFix3D> instance_;
  Own<Texture> picture_, light_, blurred_, soft_, softer_, screen_, smallScreen_;
  Own<Material> blur_, cover_, finish_;
  int quality_ = -1;
  bool isNew_ = false;  // nothing was drawn with these textures yet
  bool isWatched_ = false, isWatchedSmall_ = false, hasScreen_ = false, hasSmallScreen_ = false;
};
}  // namespace Live
