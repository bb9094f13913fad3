#include "game/app/startup/wake_up_transition_manager.h"

#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/wake_up_manager.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/session.h"
#include "game/data/settings/local_data.h"

namespace Live {
template <LoginBonusType type> static bool Has() { return Session<LoginBonusData>().GetInfo(type); }

// Once in a session, and only when there is a login bonus.
static bool IsNewsDue() {
  using enum LoginBonusType;
  auto& news = Session<WakeUpTransitionManager::FirstNews>();
  news.isInformationOpenScene =
      !news.isOpenFirstInformationPop && (Has<Rookie>() || Has<Daily>() || Has<Event>() || Has<ComeBack>());
  news.isOpenFirstInformationPop |= news.isInformationOpenScene;
  return news.isInformationOpenScene;
}

void WakeUpTransitionManager::WakeUp() {
  static constexpr struct {
    bool (*isDue)();
    const char* scene;
  } checks[] = {
      {[] { return InGameRestartData::IsInGameRestart; }, "Master"},
      {IsNewsDue, "InfomationOpenScene"},
      {Has<LoginBonusType::Event>, "LoginBonusEventScene"},
      {Has<LoginBonusType::Rookie>, "LoginBonusNoobScene"},
      {Has<LoginBonusType::Daily>, "LoginBonusDailyScene"},
      {Has<LoginBonusType::ComeBack>, "LoginBonusComeBackScene"},
  };
  const Ref<GameManager> game = GameManager::Instance();
  for (const auto& check : checks)
    if (game->IsThere(check.scene) && check.isDue()) return game->ChangeScene(check.scene);
  game->ChangeScene("HomeScene");
}

void WakeUpTransitionManager::GoOn() { WakeUpManager::Instance()->WakeUp(WakeUpProcessLevel::Complete, WakeUp); }

ACTION(LIVE_WakeUpTransitionManager_WakeUp) { WakeUpTransitionManager::WakeUp(); }
ACTION(LIVE_DataManager_GetInformationOpenFlag, bool& isInformationOpen) {
  isInformationOpen = Session<WakeUpTransitionManager::FirstNews>().isInformationOpenScene;
}
ACTION(LIVE_DataManager_ResetInformationOpenFlag) {
  Session<WakeUpTransitionManager::FirstNews>().isInformationOpenScene = false;
}
}  // namespace Live
