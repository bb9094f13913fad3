// The pause of a live: which song rests, how far it has come, and the way on or out.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"
#include "game/live/screens/dialogs/five_lines.h"

namespace Live::InGame {
class DialogPause : public DialogBase {
  FIELDS_OF(DialogPause, DialogBase, lines_, jacket_, attribute_, title_, difficulty_, sign_, level_, position_)

 public:
  void Open(const InGameCore& core) override;
  Task Close() override;  // the five lines meet

 private:
  void SetDifficulty(DifficultyType difficulty, int level);

  Ref<RestingLines> lines_;
  Ref<Image> jacket_, attribute_;
  Ref<Text> title_;
  Ref<Plate> difficulty_;  // and what stands on it
  Ref<Image> sign_;
  Ref<Text> level_;
  Ref<SongPosition> position_;
};
}  // namespace Live::InGame
