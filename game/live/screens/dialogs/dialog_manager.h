// Opens the dialogs of a live and connects their buttons. At most one dialog is open.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"

namespace Live::InGame {
class DialogManager : public Component {
  FIELDS_OF(DialogManager, Component)

 public:
  enum class DialogType {
    Pause,
    PauseRetire,
    GameOver,  // no life is left
    GameOverRetire,
    Continue,
    Stones,  // the shop, for players with too few stones to continue
    MVPause,
    TutorialPause,
    Options,
    NotPlayable,
    Leave  // after a game over
  };
  void OpenDialog(DialogType type);  // replaces an open dialog
  void CloseDialog();

  Event<> Resumed;    // the pause dialog has closed, and the song can go on
  Event<> Continued;  // the player has paid for more life
  Event<> Retired;    // the player gives up or leaves

  void OnApplicationPause(bool isPaused) override;
  void OnApplicationFocus(bool isFocused) override;

 private:
  void LeadTo(const Ref<Button>& button, std::function<void()> call);
  Task Resume();
  void GiveUp();
  Ref<DialogBase> dialog_;
  DialogType type_ = DialogType::Pause;
  TaskHandle resuming_;
};
}  // namespace Live::InGame
