// Words with an explanation. A badge appears when one of them is spoken for the first time, and leads to it.
#pragma once

#include <set>

#include "engine/canvas.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/ui/popup/simple_popup.h"

namespace Live {
class AdventureTipsInfo : public Component {
  FIELDS_OF(AdventureTipsInfo, Component, word_, question_, button_)

 public:
  void Awake() override;
  void SetTipsInfo(int tipsType);  // hides the badge when there is no such word
  int linesLeft = 3;               // until it goes

 private:
  Ref<Text> word_, question_;
  Ref<Button> button_;
  int type_ = 0;
};

class AdventureTipsController : public InstantBehaviour<AdventureTipsController> {
  FIELDS_OF(AdventureTipsController, InstantBehaviour<AdventureTipsController>, original_, group_)

 public:
  void Awake() override;
  void Update() override;
  void ActiveTips(int tipsType);  // only once in a story
  void DeactiveTips();            // the player has read one more line

 private:
  void Arrange();
  void Dismiss(size_t badge);

  Ref<AdventureTipsInfo> original_;
  Ref<Group> group_;
  std::vector<Ref<AdventureTipsInfo>> badges_;  // the oldest first
  std::set<int> known_;
};

// One of the five explains a word.
class TipsPopup : public VX::VX_SimplePopup {
  FIELDS_OF(TipsPopup, VX::VX_SimplePopup, word_, explanation_, people_, speaker_, name_)

 public:
  static void Show(int tipsType);

 private:
  Ref<Text> word_, explanation_;
  std::vector<Ref<GameObject>> people_;
  Ref<Plate> speaker_;
  Ref<Text> name_;
};
}  // namespace Live
