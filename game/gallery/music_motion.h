// Moves an object and what is below it by a clip, always at the moment of the song.
#pragma once

#include "engine/animator.h"

namespace Gallery {
using namespace engine;

class MusicMotion : public Component {
  FIELDS_OF(MusicMotion, Component, clip)

 public:
  static constexpr int frameOrder = -50;
  Ref<Clip> clip;
  void Start() override;
  void Update() override;

 private:
  Ref<ClipPlayer> player_;
};
}  // namespace Gallery
