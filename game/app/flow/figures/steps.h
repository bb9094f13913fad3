// Lets a figure step on the beat of the music. With a speed it walks on to the right.
#pragma once

#include "engine/object.h"
#include "game/framework/words.h"

namespace Live {
class Steps : public Component {
  FIELDS_OF(Steps, Component, after, height, speed)

 public:
  float after = 0;    // in beats; neighbours step in turn
  float height = 12;  // units
  float speed = 0;    // units a second

  void Awake() override { floor_ = Object()->localPosition.y; }
  void Update() override;

 private:
  float floor_ = 0;
};
}  // namespace Live
