// The player in the upper left corner of the home screen: the level, the name, and how far the next level is. A
// touch leads to the player's page. The purses beside it update themselves (purse.h). A machine on its object receives
// "Reflesh" each time that it is redrawn.
#pragma once

#include "engine/stroke.h"
#include "engine/text.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/ui/digits.h"

namespace Live {
class CommonHeader : public UIInstantBehaviour<CommonHeader> {
  FIELDS_OF(CommonHeader, UIInstantBehaviour<CommonHeader>, level_, ring_, name_, title_, missing_, highest_)

 public:
  void Awake() override;
  void Refresh() override;
  void Update() override;

  // The buttons of the home screen come and go together with the header, so that the player can look at the room.
  void SetActiveHomeMenu(bool isEnable);
  void ActiveAnimation() { SetActiveHomeMenu(true); }
  void DeactiveAnimation() { SetActiveHomeMenu(false); }

 private:
  Ref<Ui::Digits> level_;
  Ref<Stroke> ring_;  // the way to the next level
  Ref<Text> name_, title_;
  Ref<Text> missing_, highest_;  // one of them: the points up to the next level, or that there is none
  int exp_ = -1;
  std::string shownName_;
};
}  // namespace Live
