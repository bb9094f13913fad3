#include "game/app/flow/popups/songs/speed_samples_popup.h"

#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/live/tutorial_note_manager.h"

namespace Live {
REGISTER(DescriptionSpeedAdjustmentPopup)
REGISTER(LiveHintPopup)
using InGame::TutorialNoteManager;

void SpeedSamplesPopup::OnCloseBefore() {
  StopNoteSpeedAnimation();
  Base::OnCloseBefore();
}
void SpeedSamplesPopup::StartNoteSpeedAnimation() {
  showing_.Stop();
  showing_ = StartTask(Show());
}
void SpeedSamplesPopup::StopNoteSpeedAnimation() {
  showing_.Stop();
  TutorialNoteManager::Instance()->StopAutoPlay();
  for (const SpeedParts& part : speedParts_) part.parent->SetOn(false);
}
Task SpeedSamplesPopup::Show() {
  for (size_t i = 0; !speedParts_.empty(); i = (i + 1) % speedParts_.size()) {
    const SpeedParts part = speedParts_[i];
    part.parent->SetOn(true);
    part.fillAmount->fill = 0;
    TutorialNoteManager::Instance()->StartSpeedSample(float(part.noteSpeed));
    co_await Animate(part.fillAmount, part.fillAmount->fill, 1, part.duration, Ease::Linear);
  }
}

void DescriptionSpeedAdjustmentPopup::OnOpenBefore() {
  Base::OnOpenBefore();
  ImageUtility::LoadAsset(bgImage_, ImageUtility::ImageType::first_pop, {1});
}
Task DescriptionSpeedAdjustmentPopup::OnOpenPopupComplete() {
  co_await Base::OnOpenPopupComplete();
  StartNoteSpeedAnimation();
}

void LiveHintPopup::OnBackKey() {
  VX::CoreLogic::BroadcastEventToTarget(PopupFsm(), "LIVE/Android/Popup/BackKeyAction");
}
}  // namespace Live
