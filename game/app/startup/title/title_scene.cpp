#include "game/app/startup/title/title_scene.h"

#include "engine/files.h"
#include "engine/job.h"
#include "engine/machine.h"
#include "engine/tween.h"
#include "game/app/flow/figures/steps.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/project_initializer.h"
#include "game/app/startup/title/terms_screen.h"
#include "game/app/startup/title/title_tools.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/master/master_data_database.h"
#include "game/data/session/saved_player.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/settings/screen_utility.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(TitleScene)

void TitleScene::Start() {
  UIScene::Start();
  Utility::ScreenUtility::SetOrientation(LocalDataManager::Settings().screenOrientation);
  const std::string id = SavedPlayer::ReadableCustomerId();
  playerId_->text = id.empty() ? "" : "ID " + id;
  version_->values = {std::string(GameConst::AppVersion)};
  version_->Say();
  for (const Ref<GameObject>& member : members_) member->SetActive(false);
}
Task TitleScene::OnActiveBegin() {
  co_await ProjectInitializer::Resetask();
  co_await UIScene::OnActiveBegin();
}

// The five land one after the other, and then step on the beat of the music.
Task TitleScene::March(Ref<GameObject> member, float after) {
  const vec3 place = member->localPosition;
  co_await Seconds(after);
  member->SetActive(true);
  member->localPosition.y += 120;
  co_await Animate(member, member->localPosition, place, 0.3f, Ease::OutBack);
  member->Add<Steps>()->height = 7;
}
void TitleScene::OnActivated() {
  UIScene::OnActivated();
  for (size_t i = 0; i < members_.size(); ++i) StartTask(March(members_[i], 0.06f * float(i)));
  SoundSystem::Manager()->PlayAdventureBgm(1);  // goes on at home
  // The master data know who can call. Another thread reads them first, so that the five do not stop for the disk.
  const auto read = [path = MasterDataDatabase::DB_FILEPATH()] { return Files::Exists(path) && Files::Read(path); };
  const auto call = [this](bool isThere) {
    caller_ = isThere ? ChooseCharacterId() : -1;
    Call(LiveSoundManager::TitleCallType::Title);
  };
  InBackground(this, read, call);
}
void TitleScene::Call(LiveSoundManager::TitleCallType call) {
  if (caller_ > 0) SoundSystem::Manager()->PlayTitleCallVoice(caller_, call);
}
void TitleScene::AnswerStart() {
  Call(LiveSoundManager::TitleCallType::Start);
  caller_ = -1;
}

// The start button.
ACTION(LIVE_TitleWakeUp_Action) {
  if (const auto title = World::Find<TitleScene>()) title->AnswerStart();
  if (AreTermsAccepted()) WakeUpTransitionManager::GoOn();
  else GameManager::Instance()->ChangeScene("PreTitleScene");
}
ACTION(LIVE_TitleSameSceneTransition) { GameManager::Instance()->BackToTitleScene(); }
}  // namespace Live
