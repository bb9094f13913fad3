// Popups that show how fast notes of different speeds are, one speed after the other.
#pragma once

#include "game/app/flow/popups/songs/note_speed_popup.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
struct SpeedParts {
  int noteSpeed = 30;     // tenths
  float duration = 1.5f;  // seconds
  Ref<Toggle> parent;     // on while this speed is shown
  Ref<Image> fillAmount;
  FIELDS(SpeedParts, noteSpeed, duration, parent, fillAmount)
};

// Does so as long as it is open.
class DescriptionSpeedAdjustmentPopup : public NoteSpeedPreview {
  FIELDS_OF(DescriptionSpeedAdjustmentPopup, NoteSpeedPreview, speedParts_, bgImage_)

 protected:
  void OnAwake() override;
  Task OnOpenPopupComplete() override;
  void OnCloseBefore() override;

 private:
  std::vector<SpeedParts> speedParts_;
  Ref<VX::VX_ImageCustom> bgImage_;
  TaskHandle showing_;
};

// Does so when its machine wants it: its other pages have other subjects.
class LiveHintPopup : public LIVE_FsmPopup {
  FIELDS_OF(LiveHintPopup, LIVE_FsmPopup, speedParts_)

 public:
  void StartNoteSpeedAnimation();
  void StopNoteSpeedAnimation();

 protected:
  void OnOpenBefore() override;
  void OnCloseBefore() override;

 private:
  std::vector<SpeedParts> speedParts_;
  TaskHandle showing_;
};
}  // namespace Live
