// The dialogs of a live, and where their buttons lead. At most one is open.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"

namespace Live::InGame {
class DialogManager : public Component {
  FIELDS_OF(DialogManager, Component)

 public:
  enum class DialogType { Pause, PauseRetire, GameOverRetire, Clear, NotPlayable };
  void OpenDialog(DialogType type);  // in place of the one that is open
  void CloseDialog();                // at once
  bool OnBackKey();                  // does what the cancel button does; false: no dialog is open

  Event<> Resumed;  // the pause is over, and its dialog out of the way
  Event<> Retired;  // the player leaves
  Event<> Retried;

  void OnApplicationPause(bool isPaused) override;
  void OnApplicationFocus(bool isFocused) override;

 private:
  Task Resume();
  void GiveUp();
  Ref<DialogBase> dialog_;
  TaskHandle resuming_;
};
}  // namespace Live::InGame
