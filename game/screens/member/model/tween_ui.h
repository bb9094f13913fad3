// A part of a page that leaves by an edge of the screen and returns, fading meanwhile.
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"

namespace Live {
using namespace engine;

class TweenUI : public Component {
  FIELDS_OF(TweenUI, Component, direction, distance)

 public:
  enum Direction { Top, Left, Right, Bottom };
  Direction direction = Top;
  float distance = 0;  // 0: just out of sight

  void Show(float seconds) { Move(true, seconds); }
  void Hide(float seconds) { Move(false, seconds); }  // a hidden widget takes no touches
  bool IsShown() const { return isShown_; }
  void Awake() override { Prepare(); }

 private:
  void Prepare();  // its parents may still be hidden
  void Move(bool isShown, float seconds);
  vec2 HiddenPlace() const;
  vec2 place_{0};
  bool isShown_ = true;
  Ref<Group> group_;
  Tween move_, fade_;
};

// The parts of a page that leave and return together.
struct ViewBase {
  std::vector<Ref<TweenUI>> tweenUI;
  float tweenSec = 0.25f;
  void Move(bool isShown, std::optional<float> seconds = {}) const {
    for (const Ref<TweenUI>& part : tweenUI)
      if (isShown) part->Show(seconds.value_or(tweenSec));
      else part->Hide(seconds.value_or(tweenSec));
  }
  void Show() const { Move(true); }
  void Hide() const { Move(false); }
  FIELDS(ViewBase, tweenUI, tweenSec)
};
NAMES(TweenUI::Direction, Top, Left, Right, Bottom)
}  // namespace Live
