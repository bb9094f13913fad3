// Moves its object up by 24 units and fades it in when it is shown, and again when its scene becomes visible. The
// object needs a Group.
#pragma once

#include "engine/object.h"
#include "engine/tween.h"
#include "game/ui/scene/scene_base.h"

namespace Ui {
using namespace engine;

class Rise : public Component, public VX::IOnActiveEnd {
  FIELDS_OF(Rise, Component, after, way)

 public:
  float after = 0;  // delay in seconds; neighbours follow each other by 0.03
  vec2 way{0, 24};
  void Awake() override;
  void OnEnable() override;
  Task OnActiveEnd() override;
  void Enter();
  void Leave();  // hides the object until the next Enter

 private:
  vec3 Away() const;  // where it comes from, and goes to
  vec3 place_{0};
  Tween fade_, move_;
  bool hasLeft_ = false, wasTouchable_ = true;  // a hidden widget takes no touches; Enter gives them back
};
}  // namespace Ui
