// Notices that appear one after the other when a screen has opened, like new members or stories. Each notice is a
// process, which decides whether there is anything to show, and ends when the player has closed its popup.
#pragma once

#include "engine/machine.h"
#include "game/framework/words.h"
#include "game/ui/popup/popup_object.h"

namespace Live {
class PopupProcessBase : public Component {
 public:
  enum class SequenceChangeState { Success, Failure };  // Failure cancels the remaining notices
  using PopupProcessFinishDelegate = std::function<void(SequenceChangeState)>;
  virtual Task Execute(PopupProcessFinishDelegate callback) = 0;
};

// Shows a popup without parameters.
class BasicPopupProcess : public PopupProcessBase {
  FIELDS_OF(BasicPopupProcess, PopupProcessBase, popupObject)

 public:
  VX::VX_PopupObject popupObject;
  Task Execute(PopupProcessFinishDelegate callback) override;
};

// Runs the processes through the state machine on its object. The machine receives "LIVE/SceneBase/OnPopupSequence",
// and enters "Finish OnCommonPopupSequence" after the last process.
class PopupSequenceManager : public Component {
  FIELDS_OF(PopupSequenceManager, Component)

 public:
  Task Execute();
  // Calls one of the two callbacks at the end.
  static Task Execute(std::vector<Ref<PopupProcessBase>> processes, std::function<void()> allComplete,
                      std::function<void()> stopped = nullptr);
};
}  // namespace Live
