// The camera of a room, and the touches on the characters that it shows. They look at it when they look at the player.
#pragma once

#include "engine/camera.h"
#include "engine/widget.h"
#include "game/stage/render_system.h"

namespace Live {
using namespace engine;

enum class BodyTouch { Head, Body };

class HomeCamera : public Component {
  FIELDS_OF(HomeCamera, Component)

 public:
  Event<BodyTouch, int> Hit;  // the part of her, and her id
  // Finds the nearest character at this place of the screen. False: nobody is there.
  bool DepartureRayAndHitAction(vec2 pixels);
  void SetHeight(float height) { Object()->localPosition.y = height; }
};

// The touch area behind all widgets of a screen, so that a button never touches a character as well.
class RoomField : public Widget {
  FIELDS_OF(RoomField, Widget, camera_)

 public:
  Event<> Missed;  // a touch on nobody
  void Build(Shape&) override {}
  void OnDown(const Touch& touch) override {
    if (!camera_->DepartureRayAndHitAction(touch.position)) Missed();
  }

 private:
  Ref<HomeCamera> camera_;
};
}  // namespace Live
