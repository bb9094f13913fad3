// The pause dialog: the song, its position, and the buttons to go on or to give up.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"
#include "game/live/screens/dialogs/five_lines.h"
#include "game/live/screens/song_label.h"

namespace Live::InGame {
class DialogPause : public DialogBase {
  FIELDS_OF(DialogPause, DialogBase, lines_, song_, position_)

 public:
  void Fill(const InGameCore& core) override;

 protected:
  void OnAwake() override;
  void OnCloseBefore() override;

 private:
  bool isResuming_ = false;
  Ref<RestingLines> lines_;
  Ref<SongLabel> song_;
  Ref<SongPosition> position_;
};
}  // namespace Live::InGame
