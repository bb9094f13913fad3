// The camera of a concert. The clip of the song moves it, and stores its field of view in the scale of the parent
// object. When a dancer slips, the camera films her from nearby instead.
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class SongCamera : public Component, public InGame::IFollowsSong {
  FIELDS_OF(SongCamera, Component)

 public:
  static constexpr int lateOrder = FrameOrder::songCamera;
  void Awake() override { rotation_ = Object()->LocalRotation(); }
  void LateUpdate() override;
  void FollowSong(Ref<InGame::StageMoment> song) override;

 private:
  float FilmNearby(const GameObject& hips, double since);
  Ref<InGame::StageMoment> song_;
  std::vector<Ref<GameObject>> hips_;  // of the dancers, indexed by place
  quat rotation_{};                    // the rotation from the document
};
}  // namespace Live
