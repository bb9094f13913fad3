#include "game/app/flow/popups/songs/speed_samples_popup.h"

#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/live/tutorial_note_manager.h"

namespace Live {
REGISTER(DescriptionSpeedAdjustmentPopup)

void DescriptionSpeedAdjustmentPopup::OnOpenBefore() {
  Base::OnOpenBefore();
  ImageUtility::LoadAsset(bgImage_, ImageUtility::ImageType::first_pop, {1});
}
Task DescriptionSpeedAdjustmentPopup::OnOpenPopupComplete() {
  co_await Base::OnOpenPopupComplete();
  showing_ = StartTask(Show());
}
void DescriptionSpeedAdjustmentPopup::OnCloseBefore() {
  showing_.Stop();
  Base::OnCloseBefore();
}
Task DescriptionSpeedAdjustmentPopup::Show() {
  for (size_t i = 0; !speedParts_.empty(); i = (i + 1) % speedParts_.size()) {
    const SpeedParts part = speedParts_[i];
    part.parent->SetOn(true);
    part.fillAmount->fill = 0;
    InGame::TutorialNoteManager::Instance()->StartSpeedSample(float(part.noteSpeed));
    co_await Animate(part.fillAmount, part.fillAmount->fill, 1, part.duration, Ease::Linear);
  }
}
}  // namespace Live
