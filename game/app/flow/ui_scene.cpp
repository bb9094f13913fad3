#include "game/app/flow/ui_scene.h"

#include "engine/touch.h"
#include "game/app/flow/film/movie_scene_controller.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/release_notices.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/data/session/session.h"
#include "game/sound/sound_system.h"
#include "game/ui/core_logic.h"
#include "game/ui/popup/modal_manager.h"

namespace Live {
REGISTER(UIScene)

Task UIScene::OnActiveBegin() {
  const SceneMenuType before = std::exchange(GameManager::Instance()->sceneMenuType, sceneMenuType);
  if (before == SceneMenuType::InGame && sceneMenuType != before)
    SoundSystem::Manager()->PlayAdventureBgm(1);  // in place of a song's preview, which belongs to the pages of songs
  co_await Base::OnActiveBegin();
}
Task UIScene::OnActiveEnd() {
  if (footerMode != FooterMode::NONE || CommonFooterManager::Exist()) {
    const Ref<CommonFooter> footer = CommonFooterManager::Instance()->CommonFooter();
    footer->ChangeFooterMode(footerMode);
    VX::CoreLogic::BroadcastEventToTarget(footer->Object()->Get<Machine>(), "SetInfo");
  }
  if (std::exchange(Session<MovieVisit>().isBackMovieScene, false) && CommonFooterManager::Exist())
    CommonFooterManager::Instance()->CommonFooter()->ReopenMenu();
  AllowSeveralFingers(multiTouchEnabled);
  co_await Base::OnActiveEnd();
}
void UIScene::OnActivated() { popupSequence_ = StartTask(ExecutePopupSequence()); }
Task UIScene::OnDeactiveBegin() {
  AllowSeveralFingers(true);
  co_await Base::OnDeactiveBegin();
}
Task UIScene::OnDeactiveEnd() {
  co_await Base::OnDeactiveEnd();
  popupSequence_.Stop();
}

Task UIScene::ExecutePopupSequence() {
  const Blocked behind(VX::ModalType::Popup);  // a notice that comes a moment later takes no tap away
  co_await VX::Contained(OnPopupSequenceBegin());
  co_await VX::Contained(TellNews());
  for (const Ref<PopupSequenceManager>& sequence : std::vector(optionPopupSequences))
    if (sequence) co_await VX::Contained(sequence->Execute());
  co_await VX::Contained(OnPopupSequenceAfter());
  Base::OnActivated();
}
Task UIScene::TellNews() {
  if (!checkCommonPopupSequence || !DataManager::Exist()) co_return;
  PlayerData& player = Player();
  player.SaveReleased();
  const bool hasNews = !player.NewCharacterIdHash.empty() || !player.NewMainStoryIdHash.empty() ||
                       !player.NewCharacterStoryIdHash.empty() || !player.NewEventStoryIdHash.empty() ||
                       CheckReleaseCostumePopupProcess::HasNews() || CheckEventItemsPopupProcess::HasNews();
  if (!hasNews) co_return;
  co_await Seconds(noticesAfter);
  const Ref<PopupSequenceManager> notices = Copy(BuiltIn<PopupSequenceManager>("widgets/release-notices"), Object());
  co_await Until([=] { return bool(notices->Object()->Get<Machine>()->State()); });
  co_await notices->Execute();
  notices->Object()->Destroy();
}
Task UIScene::OnPopupSequenceBegin() {
  return VX::CoreLogic::BroadcastEventFinishWaitToTarget(Object()->Get<Machine>(), "OnPopupSequenceBegin",
                                                         "PopupSequenceBegin_Finish");
}
Task UIScene::OnPopupSequenceAfter() {
  return VX::CoreLogic::BroadcastEventFinishWaitToTarget(Object()->Get<Machine>(), "OnPopupSequenceAfter",
                                                         "PopupSequenceAfter_Finish");
}
}  // namespace Live
