// One of the five: a head on a body, moved by the song.
#pragma once

#include "game/characters/face.h"
#include "game/characters/floor_mark.h"
#include "game/characters/mouth.h"
#include "game/characters/physics/hair.h"
#include "game/live/score_engine.h"

namespace Live {
class Dancer : public Component {
  FIELDS_OF(Dancer, Component, body_, head_, person_, place_)

 public:
  void Awake() override;
  void Start() override;
  void LateUpdate() override;
  static std::vector<Ref<GameObject>> AllHips();  // by their places, from 1

 private:
  void Cheer();
  void ShowFor(const Live::InGame::Performance& now);
  Ref<GameObject> body_, head_;  // templates
  int person_ = 1, place_ = 1;   // from 1; places from the left of the picture

  Ref<GameObject> hips_;
  Ref<GameObject> feet_[2];
  Ref<FloorMark> shadows_[2];
  Hair hair_;
  Mouth mouth_;
  Face face_;
  std::vector<Ref<Renderer>> renderers_;
  float rested_ = 0;  // seconds since the last sound
  bool isSeen_ = true;
};
}  // namespace Live
