// Moves an object and what is below it with the song of its stage, like the camera.
#pragma once

#include "engine/animator.h"
#include "game/frame_order.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class MusicMotion : public Component, public InGame::IFollowsSong {
  FIELDS_OF(MusicMotion, Component, dance, appeal)

 public:
  static constexpr int frameOrder = FrameOrder::musicMotion;
  std::string dance, appeal;  // clips, by the number of the song: "concerts/cameras/dance{0:000}"
  void Awake() override { player_ = Object()->Add<ClipPlayer>(); }
  void Update() override;
  void FollowSong(Ref<InGame::StageMoment> song) override;

 private:
  Ref<ClipPlayer> player_;
  Ref<InGame::StageMoment> song_;
};
}  // namespace Live
