// What a song that was played to its end has brought.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"
#include "game/sound/sound_source_cue.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class DialogClear : public DialogBase {
  FIELDS_OF(DialogClear, DialogBase, clear_, fullCombo_, rank_, score_, combo_, counts_)

 public:
  void Open(const InGameCore& core) override;
  void OnDestroy() override;

 private:
  Ref<GameObject> clear_, fullCombo_;  // one of them is the title
  Ref<Image> rank_;
  Ref<Ui::Digits> score_, combo_;
  std::vector<Ref<Ui::Digits>> counts_;  // from PERFECT to MISS
  Ref<SoundSourceCue> cheer_;            // the audience is still there
};
}  // namespace Live::InGame
