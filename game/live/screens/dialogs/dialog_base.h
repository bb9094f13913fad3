// A dialog over a paused live, with one or two buttons. The template holds its texts.
#pragma once

#include "game/live/in_game_core.h"
#include "game/ui/rise.h"
#include "game/ui/sheets.h"

namespace Live::InGame {
class DialogBase : public Component {
  FIELDS_OF(DialogBase, Component, okButton, cancelButton, optionsButton, curtain_, window_)

 public:
  Ref<Button> okButton, cancelButton;  // a notice only has okButton
  Ref<Button> optionsButton;           // only in pause dialogs

  virtual void Open(const InGameCore&) {}  // fills in what the dialog shows of this live
  virtual Task Close();                    // ends when the live can go on; the dialog destroys itself
  void FadeIn();                           // darkens the background; a dialog that replaces another one skips this

  void Start() override;

 protected:
  Ref<Image> curtain_;
  Ref<Ui::Rise> window_;
};
}  // namespace Live::InGame
