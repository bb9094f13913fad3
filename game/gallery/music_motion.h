// Moves an object and what is below it as the song wants it, always at the moment where the song is.
#pragma once

#include "engine/animator.h"

namespace Gallery {
using namespace engine;

class MusicMotion : public Component {
  FIELDS_OF(MusicMotion, Component, dance, appeal)

 public:
  static constexpr int frameOrder = -50;
  std::string dance, appeal;  // the clips, by the number of the song: "concerts/cameras/dance{0:000}"
  void Awake() override;
  void Update() override;

 private:
  Ref<ClipPlayer> player_;
  Ref<Clip> dances_, appeals_;
};
}  // namespace Gallery
