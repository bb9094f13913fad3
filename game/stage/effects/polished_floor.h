// Draws the reflections of the dancers in the stage floor. The component is on the camera of the concert.
#pragma once

#include "engine/camera.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class PolishedFloor : public Component, public InGame::IFollowsSong {
  FIELDS_OF(PolishedFloor, Component, strength_)

 public:
  void FollowSong(Ref<InGame::StageMoment> song) override;

 private:
  void Draw();
  float strength_ = 0.2f;
  struct Reflection {
    Ref<MeshRenderer> renderer;
    Own<Material> material;  // of its first part; faces are too high up to be reflected
  };
  std::vector<Reflection> reflections_;
};
}  // namespace Live
