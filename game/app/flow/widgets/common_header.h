// The bar at the top of the home screen: the player's level, energy and money.
#pragma once

#include "engine/canvas.h"
#include "engine/machine.h"
#include "engine/tween.h"
#include "game/app/flow/instant_behaviour.h"

namespace Live {
class CommonHeader : public UIInstantBehaviour<CommonHeader> {
  FIELDS_OF(CommonHeader, UIInstantBehaviour<CommonHeader>, header_, homeCanvas_)

 public:
  void Refresh() override;   // lets the machine on this object redraw the values
  void ActiveAnimation();    // slides in, and shows the rest of the home screen
  void DeactiveAnimation();  // slides out, and leaves only the room

  void Awake() override;

 private:
  void Move(bool isActive);
  Ref<GameObject> header_, homeCanvas_;
  float shownY_ = 0;
  Tween movement_;
};
}  // namespace Live
