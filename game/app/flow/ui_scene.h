// The root of every menu scene. It defines the area of the scene, and shows pending notices before the player can use
// the scene.
#pragma once

#include "game/app/flow/popups/popup_sequence.h"
#include "game/app/flow/transition.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class UIScene : public VX::VX_UI_Scene {
  FIELDS_OF(UIScene, VX::VX_UI_Scene, sceneMenuType, footerMode, useCommonBg, multiTouchEnabled,
            checkCommonPopupSequence, optionPopupSequences, noticesAfter)

 public:
  SceneMenuType sceneMenuType = SceneMenuType::None;
  FooterMode footerMode = FooterMode::NONE;
  bool useCommonBg = false;              // true: it has the background that several scenes share (common_background.h)
  bool multiTouchEnabled = true;         // applies while the scene is active
  bool checkCommonPopupSequence = true;  // tells of new members and stories
  std::vector<Ref<PopupSequenceManager>> optionPopupSequences;
  float noticesAfter = 0;  // seconds; longer where something waits to be seen first

  Task OnActiveBegin() override;
  Task OnActiveEnd() override;
  void OnActivated() override;  // the other components are called after the notices
  Task OnDeactiveBegin() override;
  Task OnDeactiveEnd() override;
  // Tells of new members, stories, costumes and the items of the day. Each scene begins with it; later it is for those
  // that have brought some.
  Task TellNews();

 protected:
  // Called before and after the notices. The machine on this object receives "OnPopupSequenceBegin" and
  // "OnPopupSequenceAfter", and answers by entering "PopupSequenceBegin_Finish" and "PopupSequenceAfter_Finish".
  virtual Task OnPopupSequenceBegin();
  virtual Task OnPopupSequenceAfter();

 private:
  Task ExecutePopupSequence();
  TaskHandle popupSequence_;
};
}  // namespace Live
