// The moment of a song that a stage shows in this frame. It stands on the root of the stage, and everything below that
// moves with the song is given it. Each stage has its own, so several can stand side by side.
//
//   stage->Follow(director, [] { return Now.music; });
#pragma once

#include <functional>

#include "engine/world.h"
#include "game/frame_order.h"
#include "game/live/score_engine.h"

namespace Live::InGame {
class StageMoment;

// Dancers, cameras and lamps. Without a song nobody calls this.
struct IFollowsSong {
  virtual void FollowSong(Ref<StageMoment> song) = 0;
};

class StageMoment : public Component {
  FIELDS_OF(StageMoment, Component)

 public:
  static constexpr int frameOrder = FrameOrder::stageMoment;

  // Called once, when everybody stands on the stage. The clock tells seconds in the song, and is read once a frame.
  void Follow(ScoreEngine& director, std::function<double()> clock);
  const Ref<ScoreEngine>& Director() const { return director_; }

  double Seconds() const { return seconds_; }
  bool HasJumped() const { return hasJumped_; }  // it does not continue the frame before: hair and cloth start anew
  bool IsResting() const { return isResting_; }  // it is that of the frame before: no music plays
  void Update() override;

 private:
  Ref<ScoreEngine> director_;
  std::function<double()> clock_;
  double seconds_ = -1;
  double performanceSince_ = 0;
  bool hasJumped_ = true, isResting_ = false;
};
}  // namespace Live::InGame
