#include "game/app/startup/title/logo_scene.h"

#include "engine/tween.h"
#include "game/app/flow/game_manager.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
REGISTER(CorpolateLogoScene)

static constexpr const char* kSeen = "Logo";
bool CorpolateLogoScene::IsDue() { return !LocalDataManager::Instance()->FlagSaveManager().IsFlag(kSeen, {1}); }

void CorpolateLogoScene::Awake() {
  alertMessage_->alpha = logos_->alpha = 0;
  field_->Clicked.Add(this, &CorpolateLogoScene::Skip);
}
Task CorpolateLogoScene::OnActiveEnd() {
  co_await UIScene::OnActiveEnd();
  showing_ = StartTask([this]() -> Task {
    co_await Show(alertMessage_, initialWaitTime);
    enableSkip_ = true;
    co_await Show(logos_, logoIntervalTime);
    GotoNextScene();
  });
}
Task CorpolateLogoScene::Show(Ref<Group> group, float wait) {
  co_await Seconds(wait);
  co_await Animate(group, group->alpha, 1, fadeInTime);
  co_await Seconds(readWaitTime);
  co_await Animate(group, group->alpha, 0, fadeOutTime);
}
void CorpolateLogoScene::Skip() {
  if (!std::exchange(enableSkip_, false)) return;
  showing_.Stop();
  StartTask([this]() -> Task {
    co_await Animate(logos_, logos_->alpha, 0, skipTime);
    GotoNextScene();
  });
}
void CorpolateLogoScene::GotoNextScene() {
  enableSkip_ = false;
  GameManager::Instance()->ChangeScene("TitleScene");  // also when the disk is full, of which the title tells
  LocalDataManager::Instance()->FlagSaveManager().FlagOn(kSeen, {1});
}
}  // namespace Live
