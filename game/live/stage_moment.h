// The position in the song that a stage shows in the current frame. The component belongs to the root of the stage.
// Dancers, cameras and lamps below the root read it. Each stage has its own, so there can be several stages.
//
//   stage->Follow(director, [] { return Now.music; });
#pragma once

#include <functional>

#include "engine/world.h"
#include "game/frame_order.h"
#include "game/live/score_engine.h"

namespace Live::InGame {
class StageMoment;

// Implemented by whoever obeys the keys of a song: dancers, cameras and lamps.
struct IFollowsSong {
  virtual Task Prepare(std::shared_ptr<const Complex>) { return {}; }  // loads what the song needs
  // A performance begins. In a song all is as if no key had ever come: those up to now follow.
  virtual void Begin(const Performance& now) = 0;
  virtual void Obey(const StageEvent&) {}
  virtual void ShowFace(const Facial&) {}
  virtual void MoveMouth(const LipSync&) {}

 protected:
  friend class StageMoment;
  Ref<StageMoment> song_;  // none on a stage that plays nothing
};

class StageMoment : public Component {
  FIELDS_OF(StageMoment, Component)

 public:
  static constexpr int frameOrder = FrameOrder::stageMoment;

  Task Prepare(std::shared_ptr<const Complex> song);  // before it plays here for the first time
  // `clock` returns the position in the song in seconds.
  void Follow(ScoreEngine& director, std::function<double()> clock);
  const Ref<ScoreEngine>& Director() const { return director_; }

  double Seconds() const { return seconds_; }
  bool HasJumped() const { return hasJumped_; }  // the position is not continuous: hair and cloth are reset
  bool IsResting() const { return isResting_; }  // the position has not changed, because no music plays
  void Update() override;

 private:
  Ref<ScoreEngine> director_;
  std::function<double()> clock_;
  double seconds_ = -1;
  double performanceSince_ = 0;
  bool hasJumped_ = true, isResting_ = false;
};
}  // namespace Live::InGame
