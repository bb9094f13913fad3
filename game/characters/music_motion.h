// Moves an object and what is below it as the song wants it, always at the moment where the song is.
#pragma once

#include "engine/animator.h"

namespace Live {
using namespace engine;

class MusicMotion : public Component {
  FIELDS_OF(MusicMotion, Component, dance, appeal, slip)

 public:
  static constexpr int frameOrder = -50;
  std::string dance, appeal;  // the clips, by the number of the song: "concerts/cameras/dance{0:000}"
  std::string slip;           // by its own number; none: it goes on as in the dance
  void Awake() override;
  void Update() override;

 private:
  Ref<ClipPlayer> player_;
  Ref<Clip> dances_, appeals_;
  std::vector<Ref<Clip>> slips_;
};
}  // namespace Live
