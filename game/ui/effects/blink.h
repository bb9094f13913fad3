// An opacity that rises and falls without end. Groups and widgets take it over, so that they blink together.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
class AlphaBlinkAnimation : public Component {
  FIELDS_OF(AlphaBlinkAnimation, Component, minAlpha, maxAlpha, fadeSpeed)

 public:
  float minAlpha = 0, maxAlpha = 1;
  float fadeSpeed = 1;  // per second
  float CurrentAlpha() const { return currentAlpha_; }
  void Update() override;

 private:
  float currentAlpha_ = 1, sign_ = 1;
};

class AlphaBlinkAnimationListener : public Component {
  FIELDS_OF(AlphaBlinkAnimationListener, Component, listenTarget, targetCanvasGroups, targetColors)

 public:
  Ref<AlphaBlinkAnimation> listenTarget;
  std::vector<Ref<Group>> targetCanvasGroups;
  std::vector<Ref<Widget>> targetColors;
  void LateUpdate() override;
};

// A mark for something new, which blinks by itself.
class CommonFooterNewAnimation : public AlphaBlinkAnimation {
  FIELDS_OF(CommonFooterNewAnimation, AlphaBlinkAnimation, newIcon)

 public:
  Ref<Group> newIcon;
  void Update() override;
};
}  // namespace Live
