// A window over a live that rests, with one button or two. Its template says what stands on it.
#pragma once

#include "game/live/in_game_core.h"
#include "game/ui/rise.h"
#include "game/ui/sheets.h"

namespace Live::InGame {
class DialogBase : public Component {
  FIELDS_OF(DialogBase, Component, okButton, cancelButton, curtain_, window_)

 public:
  Ref<Button> okButton, cancelButton;  // a notice has only the first

  virtual void Open(const InGameCore&) {}  // shows what it tells of this live
  virtual Task Close();                    // over when the live can go on; then the dialog ends by itself
  void FadeIn();                           // what lies behind darkens, unless one dialog follows another

  void Start() override;

 protected:
  Ref<Image> curtain_;
  Ref<Ui::Rise> window_;
};
}  // namespace Live::InGame
