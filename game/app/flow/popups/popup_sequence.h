// Notices that come one after the other when a screen has opened: new members, new stories. Each is a process, which
// decides whether there is something to tell, and ends when the player has read it.
#pragma once

#include "engine/machine.h"
#include "game/framework/words.h"
#include "game/ui/popup/popup_object.h"

namespace Live {
class PopupProcessBase : public Component {
 public:
  enum class SequenceChangeState { Success, Failure };  // Failure: the notices behind it do not come
  using PopupProcessFinishDelegate = std::function<void(SequenceChangeState)>;
  virtual Task Execute(PopupProcessFinishDelegate callback) = 0;
};

// Shows a popup that needs nothing else.
class BasicPopupProcess : public PopupProcessBase {
  FIELDS_OF(BasicPopupProcess, PopupProcessBase, popupObject)

 public:
  VX::VX_PopupObject popupObject;
  Task Execute(PopupProcessFinishDelegate callback) override;
};

// Its state machine runs the processes: it gets "LIVE/SceneBase/OnPopupSequence", and rests in
// "Finish OnCommonPopupSequence" behind them.
class PopupSequenceManager : public Component {
  FIELDS_OF(PopupSequenceManager, Component)

 public:
  Task Execute();
  // One of the two is called at the end.
  static Task Execute(std::vector<Ref<PopupProcessBase>> processes, std::function<void()> allComplete,
                      std::function<void()> stopped = nullptr);
};
}  // namespace Live
