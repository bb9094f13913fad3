// The camera of a concert. The motion of the song moves it, and keeps its field of view in the scale of the object
// above it. A dancer who slips is filmed from nearby instead.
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
  std::vector<Ref<GameObject>> hips_;  // of the dancers, by their places
  quat rotation_{};                    // as the document has it
};
}  // namespace Live
