// Changes how fast notes come, for one song or for all of them, and shows it on a note that hits itself.
#pragma once

#include "game/app/flow/popups/songs/note_preview_popup.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/button.h"

namespace Live {
class NoteSpeedPreview : public NotePreviewPopup {
  FIELDS_OF(NoteSpeedPreview, NotePreviewPopup)

 protected:
  InGame::MusicGameManager& Game() override;
  void EndGame() override;
};

class NoteSpeedAdjustPopup : public NoteSpeedPreview {
  FIELDS_OF(NoteSpeedAdjustPopup, NoteSpeedPreview, whole_, tenth_, minus_, plus_, scale_, default_, all_, decide_)

 public:
  using NoteSpeedPreview::Open;
  void Open(int livePlayId);  // all difficulties of its song share the speed

 protected:
  void OnAwake() override;
  void OnOpenBefore() override;

 private:
  void ChangeSpeed(int noteSpeed);
  void OnDecision();

  Ref<Ui::Digits> whole_, tenth_;
  Ref<VX::VX_Button> minus_, plus_;  // held, they count on
  Ref<Slider> scale_;
  Ref<Button> default_, decide_;
  Ref<Toggle> all_;  // on: the speed counts for all songs
  int livePlayId_ = 0;
  int speed_ = 0;           // tenths
  bool isDefault_ = false;  // the player wants the usual speed, even if that changes
};
}  // namespace Live
