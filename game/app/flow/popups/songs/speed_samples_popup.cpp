#include "game/app/flow/popups/songs/speed_samples_popup.h"

#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/live/tutorial_note_manager.h"

namespace Live {
REGISTER(DescriptionSpeedAdjustmentPopup)
REGISTER(LiveHintPopup)

static Task ShowSpeeds(std::vector<SpeedParts> parts) {
  for (size_t i = 0; !parts.empty(); i = (i + 1) % parts.size()) {
    const SpeedParts part = parts[i];
    part.parent->SetOn(true);
    part.fillAmount->fill = 0;
    InGame::TutorialNoteManager::Instance()->StartSpeedSample(float(part.noteSpeed));
    co_await Animate(part.fillAmount, part.fillAmount->fill, 1, part.duration, Ease::Linear);
  }
}

// The next demonstration begins at its beginning.
static void End(TaskHandle& showing, const std::vector<SpeedParts>& parts) {
  showing.Stop();
  if (InGame::TutorialNoteManager::Exist()) InGame::TutorialNoteManager::Instance()->StopAutoPlay();
  for (const SpeedParts& part : parts) {
    part.parent->SetOn(false);
    part.fillAmount->fill = 0;
  }
}

void DescriptionSpeedAdjustmentPopup::OnAwake() {
  Base::OnAwake();
  ImageUtility::LoadAsset(bgImage_, ImageUtility::ImageType::first_pop, {1});
}
Task DescriptionSpeedAdjustmentPopup::OnOpenPopupComplete() {
  co_await Base::OnOpenPopupComplete();
  showing_ = StartTask(ShowSpeeds(speedParts_));
}
void DescriptionSpeedAdjustmentPopup::OnCloseBefore() {
  End(showing_, speedParts_);
  Base::OnCloseBefore();
}

void LiveHintPopup::StartNoteSpeedAnimation() {
  StopNoteSpeedAnimation();
  showing_ = StartTask(ShowSpeeds(speedParts_));
}
void LiveHintPopup::StopNoteSpeedAnimation() { End(showing_, speedParts_); }
void LiveHintPopup::OnOpenBefore() {
  Base::OnOpenBefore();
  StopNoteSpeedAnimation();
}
void LiveHintPopup::OnCloseBefore() {
  StopNoteSpeedAnimation();
  Base::OnCloseBefore();
}
}  // namespace Live
