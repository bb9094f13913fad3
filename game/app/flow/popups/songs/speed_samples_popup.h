// Popups that show how fast notes of different speeds are.
#pragma once

#include "game/app/flow/popups/songs/note_speed_popup.h"
#include "game/ui/popup/fsm_popup.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// Shows its speeds in turn, from StartNoteSpeedAnimation on.
class SpeedSamplesPopup : public NoteSpeedPreview {
  FIELDS_OF(SpeedSamplesPopup, NoteSpeedPreview, speedParts_)

 public:
  struct SpeedParts {
    int noteSpeed = 30;     // tenths
    float duration = 1.5f;  // seconds
    Ref<Toggle> parent;     // on while this speed is shown
    Ref<Image> fillAmount;
    FIELDS(SpeedParts, noteSpeed, duration, parent, fillAmount)
  };
  void StartNoteSpeedAnimation();
  void StopNoteSpeedAnimation();

 protected:
  void OnCloseBefore() override;

 private:
  Task Show();
  std::vector<SpeedParts> speedParts_;
  TaskHandle showing_;
};

// Begins by itself.
class DescriptionSpeedAdjustmentPopup : public SpeedSamplesPopup {
  FIELDS_OF(DescriptionSpeedAdjustmentPopup, SpeedSamplesPopup, bgImage_)

 protected:
  void OnOpenBefore() override;
  Task OnOpenPopupComplete() override;

 private:
  Ref<VX::VX_ImageCustom> bgImage_;
};

// The hints of the tutorial. Its state machine turns the pages, and one of them has the speeds.
class LiveHintPopup : public VX::FsmPopup<SpeedSamplesPopup> {
  FIELDS_OF(LiveHintPopup, VX::FsmPopup<SpeedSamplesPopup>)

 public:
  void OnBackKey() override;
};
}  // namespace Live
