// The root of every menu screen. It says to which area the screen belongs, and shows the notices that are due before
// the player gets the screen.
#pragma once

#include "game/app/flow/popups/popup_sequence.h"
#include "game/app/flow/transition.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class UIScene : public VX::VX_UI_Scene {
  FIELDS_OF(UIScene, VX::VX_UI_Scene, sceneMenuType, footerMode, useCommonBg, multiTouchEnabled, optionPopupSequences)

 public:
  SceneMenuType sceneMenuType = SceneMenuType::None;
  FooterMode footerMode = FooterMode::NONE;
  bool useCommonBg = false;       // it stands before the field that several screens share
  bool multiTouchEnabled = true;  // while it is active
  std::vector<Ref<PopupSequenceManager>> optionPopupSequences;

  Task OnActiveBegin() override;
  Task OnActiveEnd() override;
  void OnActivated() override;  // the rest of the scene hears of it behind the notices
  Task OnDeactiveBegin() override;
  Task OnDeactiveEnd() override;

 protected:
  // Around the notices. The machine on this object takes part by the events "OnPopupSequenceBegin" and
  // "OnPopupSequenceAfter", and rests in "PopupSequenceBegin_Finish" and "PopupSequenceAfter_Finish".
  virtual Task OnPopupSequenceBegin();
  virtual Task OnPopupSequenceAfter();

 private:
  Task ExecutePopupSequence();
  TaskHandle popupSequence_;
};
}  // namespace Live
