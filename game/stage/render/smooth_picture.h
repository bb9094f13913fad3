// Smooth edges for a figure in front of a plain field: from quality 2 on, the camera of the field and that of the
// figure draw into a texture with several samples for each pixel.
//
//   smooth_.Attach(field_, camera_);  // once, in Awake
//   smooth_.Update();                 // in every frame
#pragma once

#include "engine/camera.h"
#include "engine/material.h"

namespace Live {
using namespace engine;

class SmoothPicture {
 public:
  // The second camera draws after the first one.
  void Attach(Ref<Camera> field, Ref<Camera> figure);
  void Update();
  void End();  // until the next Update both draw on the screen

 private:
  Ref<Camera> field_, figure_;
  Own<Texture> texture_;
};
}  // namespace Live
