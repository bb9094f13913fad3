// A dialog over a paused live, with one or two buttons. The template holds its texts.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/live/in_game_core.h"

namespace Live::InGame {
class DialogBase : public LIVE_PopupBase {
  FIELDS_OF(DialogBase, LIVE_PopupBase, okButton, cancelButton, optionsButton)

 public:
  Ref<Button> okButton, cancelButton;  // a notice only has okButton
  Ref<Button> optionsButton;           // only in pause dialogs

  virtual void Fill(const InGameCore&) {}  // shows the data of this live in the dialog
  void OnBackKey() override;               // presses the cancel button
};
}  // namespace Live::InGame
