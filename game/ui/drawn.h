// Draws the Stroke of its object progressively when the object is shown, and again when its scene becomes visible.
#pragma once

#include "engine/object.h"
#include "engine/tween.h"
#include "game/ui/scene/scene_base.h"

namespace Ui {
using namespace engine;

class Drawn : public Component, public VX::IOnActiveEnd {
  FIELDS_OF(Drawn, Component, after, seconds, begin)

 public:
  float after = 0, seconds = 0.6f;
  float begin = 0;  // the share of the line that is drawn from the start
  void OnEnable() override;
  Task OnActiveEnd() override;

 private:
  float end_ = -1;
  Tween way_;
};
}  // namespace Ui
