#include "game/data/session/stamina.h"

#include <algorithm>

#include "game/data/master/master_data_database.h"
#include "game/data/master/queries/player_rules.h"
#include "game/data/master/tables/common.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/framework/utility/string_utility.h"
#include "game/framework/utility/time_utility.h"

namespace Live {
using namespace HXBase::Utility;

namespace {
struct Points {
  int points = 0;
  int64_t untilFull = 0, untilNext = 0;  // seconds
};
struct StaminaReports {
  bool isCycleReported = false, isFutureReported = false;
};
}  // namespace

int Stamina::StaminaRecoverCycleSec() {
  const MasterCommon* row = MasterDataDatabase::FetchOne<&MasterCommon::CommonKey>("life_recovery_time");
  const int seconds = row ? StringUtility::ParseInt(row->CommonValue).value_or(0) : 0;
  if (seconds < 1 && !std::exchange(Session<StaminaReports>().isCycleReported, true))
    LogError("masterCommon is not find, Invalid! life_recovery_time is 300");
  return PlayerRules::RecoveryTime(seconds);
}
static Points Current() {
  const Api::PlayerInfo& player = Player().PlayerInfo;
  const int64_t now = ServerClock::CurrentTimeNum();
  const int cycle = Stamina::StaminaRecoverCycleSec(), points = PlayerRules::StaminaAt(player, now, cycle);
  if (player.Stamina >= player.MaxStamina) return {points};
  int64_t elapsed = now - player.StaminaRecoverTime;
  if (elapsed < 0) {
    if (!std::exchange(Session<StaminaReports>().isFutureReported, true))
      LogError("the energy was last counted in the future, {0} s from now", elapsed);
    elapsed = 0;
  }
  const int64_t untilFull = std::max<int64_t>((int64_t(player.MaxStamina) - player.Stamina) * cycle - elapsed, 0);
  return {.points = points, .untilFull = untilFull, .untilNext = untilFull % cycle ? untilFull % cycle : cycle};
}
int Stamina::PlayerStamina() { return Current().points; }
Date Stamina::RemainingStaminaRecoverTime() { return {Current().untilFull}; }
Date Stamina::RemainingNextStaminaRecoverTime() { return {Current().untilNext}; }
Date Stamina::StaminaAllRecoverLocalTime() {
  const Ref<LocalDataManager> local = LocalDataManager::Instance();
  PlayerSaveData& saved = local->localData.playerSaveData;
  if (Player().PlayerInfo.MaxStamina > 0) {
    saved.staminaAllRecoverUnixTime = TimeUtility::GetUnixTime() + Current().untilFull;
    local->Save();
  }
  return TimeUtility::ToDateTime({saved.staminaAllRecoverUnixTime});
}
}  // namespace Live
