#include "game/app/startup/title/title_scene.h"

#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/project_initializer.h"
#include "game/app/startup/title/terms_screen.h"
#include "game/app/startup/title/title_tools.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/session/data_manager.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(TitleScene)
REGISTER(WakeUpButton)

// "2048 1196 77"
static std::string InGroups(std::string digits) {
  for (size_t at = 4; at < digits.size(); at += 5) digits.insert(at, " ");
  return digits;
}

void TitleScene::Start() {
  UIScene::Start();
  const std::string& id = DataManager::Instance()->CustomerId();
  playerId_->text = id.empty() ? "" : "ID " + InGroups(id);
  version_->values = {std::string(GameConst::AppVersion)};
  version_->Say();
}
Task TitleScene::OnActiveBegin() {
  co_await ProjectInitializer::Resetask();
  co_await UIScene::OnActiveBegin();
}

void TitleScene::OnActivated() {
  UIScene::OnActivated();
  const int idol = ChooseCharacterId();
  if (idol > 0)
    SoundSystem::Manager()->PlayTitleCallVoice(idol, LiveSoundManager::TitleCallType::Title, {.asking = this});
}

static void BeginGame() {
  if (AreTermsAccepted()) WakeUpTransitionManager::GoOn();
  else GameManager::Instance()->ChangeScene("PreTitleScene");
}
void WakeUpButton::OnClickButton() { BeginGame(); }
ACTION(LIVE_TitleWakeUp_Action) { BeginGame(); }
ACTION(LIVE_TitleSameSceneTransition) { GameManager::Instance()->BackToTitleScene(); }
}  // namespace Live
