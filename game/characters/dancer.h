// One of the five idols: a head on a body. On a stage she follows its song; anywhere else she stands, breathes and
// blinks.
#pragma once

#include "game/characters/face.h"
#include "game/characters/floor_mark.h"
#include "game/characters/mouth.h"
#include "game/characters/physics/hair.h"
#include "game/live/stage_moment.h"

namespace Live {
class Dancer : public Component, public InGame::IFollowsSong {
  FIELDS_OF(Dancer, Component, body_, head_, person_, place_)

 public:
  void Cast(int person, int costume);  // call it before the stage is shown; a missing costume is ignored
  int Place() const { return place_; }
  void Awake() override;
  void OnEnable() override { isNew_ = true; }
  void LateUpdate() override;
  void FollowSong(Ref<InGame::StageMoment> song) override;
  static std::vector<Ref<GameObject>> AllHips(const GameObject& stage);  // indexed by place, beginning with 1

 private:
  void Cheer();
  void Blink();
  void ShowPerformance(const InGame::Performance& now);
  Ref<GameObject> body_, head_;  // templates
  int person_ = 1, place_ = 1;   // both begin with 1; places count from the left of the picture

  Ref<InGame::StageMoment> song_;  // empty without a song
  Ref<GameObject> hips_;
  Ref<GameObject> feet_[2];
  Ref<FloorMark> shadows_[2];
  Hair hair_;
  Mouth mouth_;
  Face face_;
  std::vector<Ref<Renderer>> renderers_;
  float rested_ = 0;  // seconds since the song was last heard
  bool isSeen_ = true, isNew_ = true, isBlinking_ = false;
};
}  // namespace Live
