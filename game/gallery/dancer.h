// One of the five: a head on a body, moved by the song.
#pragma once

#include "game/gallery/face.h"
#include "game/gallery/floor_mark.h"
#include "game/gallery/hair.h"
#include "game/gallery/mouth.h"

namespace Gallery {
class Dancer : public Component {
  FIELDS_OF(Dancer, Component, body_, head_, person_, place_)

 public:
  void Awake() override;
  void Start() override;
  void LateUpdate() override;
  Ref<GameObject> Hips() const { return hips_; }
  int Place() const { return place_; }

 private:
  Ref<GameObject> body_, head_;  // templates
  int person_ = 1, place_ = 1;   // from 1; places from the left of the picture

  Ref<GameObject> hips_;
  Ref<GameObject> feet_[2];
  Ref<FloorMark> shadows_[2];
  Hair hair_;
  Mouth mouth_;
  Face face_;
};
}  // namespace Gallery
