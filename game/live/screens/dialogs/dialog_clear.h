// The result of a finished song.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"
#include "game/live/screens/song_label.h"
#include "game/sound/sound_source_cue.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class DialogClear : public DialogBase {
  FIELDS_OF(DialogClear, DialogBase, song_, fullCombo_, rank_, member_, score_, combo_, results_)

 public:
  void Fill(const InGameCore& core) override;

 protected:
  void OnFinalize() override;

 private:
  void ShowResults(const InGameData& data);

  Ref<SongLabel> song_;
  Ref<GameObject> fullCombo_;
  Ref<Image> rank_, member_;
  Ref<Ui::Digits> score_, combo_;
  std::vector<Ref<GameObject>> results_;  // rows from PERFECT to MISS, each with a bar and a count
  Ref<SoundSourceCue> cheer_;             // the cheering audience
};
}  // namespace Live::InGame
