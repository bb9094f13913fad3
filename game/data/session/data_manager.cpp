#include "game/data/session/data_manager.h"

#include <algorithm>

#include "engine/program.h"
#include "game/data/config/spec_info.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/common.h"
#include "game/data/session/network_setting.h"
#include "game/data/settings/screen_utility.h"
#include "game/framework/debug.h"
#include "game/framework/utility/string_utility.h"

namespace Live {
using namespace HXBase::Utility;

void DataManager::OnFinalize() {
  if (resourceHost == this) resourceHost = nullptr;
}
void DataManager::OnApplicationQuit() {
  Keep(Saved(), Saved().lastLoginUnixTime, CurrentTimeNum());
  StaminaAllRecoverLocalTime();
  SingletonBehaviour::OnApplicationQuit();
}

// ---- addresses

std::string DataManager::ApiBaseUrl() const { return NetworkSetting::ApiBaseUrl(); }
std::string DataManager::ResourceUrl() const {
  VX::VX_Debug::Assert(!ResourceDataKey.empty(), "ResourceDataKeyを得る前に呼び出すのはNG");
  return NetworkSetting::ResourceUrl();
}
std::string DataManager::MasterUrl() const { return NetworkSetting::MasterUrl(); }

// ---- time

Date DataManager::CurrentTime() {
  if (std::exchange(currentTimeFrame_, Now.frame) != Now.frame)
    currentTime_ = {latestServerTime_ + int64_t(Now.real - receivedAt_), CurrentTimeSpan};
  return currentTime_;
}
void DataManager::SetLatestServerTime(int64_t value) {
  latestServerTime_ = value;
  receivedAt_ = Now.real;
}
void DataManager::SetLatestServerTime(std::string_view value) {
  const std::optional<int> time = StringUtility::ParseInt(value);
  if (!time) Fail("Fatal Error. time parse failed.");
  SetLatestServerTime(*time);
}

// ---- stamina

int DataManager::StaminaRecoverCycleSec() {
  const MasterCommon* row = MasterDataDatabase::FetchOne<&MasterCommon::CommonKey>("life_recovery_time");
  const int seconds = row ? StringUtility::ParseInt(row->CommonValue).value_or(0) : 0;
  if (seconds > 0) return seconds;
  if (!std::exchange(isCycleReported_, true)) LogError("masterCommon is not find, Invalid! life_recovery_time is 300");
  return 300;
}
DataManager::Stamina DataManager::GetStamina() {
  const Api::PlayerInfo& player = PlayerData.PlayerInfo;
  const int points = player.Stamina, most = player.MaxStamina;
  if (points >= most) return {std::max(points, 0)};
  int64_t elapsed = CurrentTimeNum() - player.StaminaRecoverTime;
  if (elapsed < 0) {
    if (!std::exchange(isFutureReported_, true)) LogError("有効時間がマイナスはありえない。 elapsedTic : {0}", elapsed);
    elapsed = 0;
  }
  const int64_t cycle = StaminaRecoverCycleSec();
  const int64_t untilFull = std::max<int64_t>((int64_t(most) - points) * cycle - elapsed, 0);
  return {.points = int(std::clamp<int64_t>(points + elapsed / cycle, 0, most)),
          .untilFull = untilFull,
          .untilNext = untilFull % cycle ? untilFull % cycle : cycle};
}
Date DataManager::StaminaAllRecoverLocalTime() {
  if (PlayerData.PlayerInfo.MaxStamina > 0)
    Keep(Saved(), Saved().staminaAllRecoverUnixTime, TimeUtility::GetUnixTime() + GetStamina().untilFull);
  return TimeUtility::ToDateTime({Saved().staminaAllRecoverUnixTime});
}

// ---- what is kept on the device

std::string DataManager::InGroups(std::string digits) {
  for (size_t at = 4; at < digits.size(); at += 5) digits.insert(at, " ");
  return digits;
}
void DataManager::SetPlayerToken(const std::string& value) {
  if (!value.empty()) Keep(Saved(), Saved().playerToken, value);
}

using SettingUtility::ApplyQualityLevelBySpec;
GameConst::DanceModeSpec DataManager::DanceModeSpec() const {
  GameConst::DanceModeSpec& level = Settings().livePerformanceLevel;
  if (level == GameConst::DanceModeSpec::None) level = SpecInfo::GetSpec();
  return level;
}
void DataManager::ApplyDanceModeSpec() const {
  if (Program::Option("quality") || Program::Option("headless")) return;  // single pictures may take their time
  const GameConst::DanceModeSpec level = DanceModeSpec();
  if (level != GameConst::DanceModeSpec::None) ApplyQualityLevelBySpec(level);
}
void DataManager::SetDanceModeSpec(GameConst::DanceModeSpec value) {
  Keep(Settings(), Settings().livePerformanceLevel, value);
  ApplyQualityLevelBySpec(value);
}
void DataManager::SetDanceModeSpecMV(GameConst::DanceModeSpec value) {
  Keep(Settings(), Settings().mvPerformanceLevel, value);
  ApplyQualityLevelBySpec(value);
}
GameConst::DanceMode DataManager::GetDanceMode(GameConst::DanceModeSpec level) {
  using enum GameConst::DanceModeSpec;
  return level == Low2D || level == High2D ? GameConst::DanceMode::Mode2D : GameConst::DanceMode::Mode3D;
}
}  // namespace Live
