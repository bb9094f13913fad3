#include "game/data/session/saved_player.h"

#include "game/data/config/spec_info.h"
#include "game/data/settings/screen_utility.h"
#include "game/framework/command_line.h"

namespace Live {
std::string SavedPlayer::InGroups(std::string digits) {
  for (size_t at = 4; at < digits.size(); at += 5) digits.insert(at, " ");
  return digits;
}
void SavedPlayer::SetPlayerToken(const std::string& value) {
  if (!value.empty()) Keep(Saved().playerToken, value);
}

using SettingUtility::ApplyQualityLevelBySpec;
GameConst::DanceModeSpec SavedPlayer::DanceModeSpec() {
  GameConst::DanceModeSpec& level = Settings().livePerformanceLevel;
  if (level == GameConst::DanceModeSpec::None) level = SpecInfo::GetSpec();
  return level;
}
void SavedPlayer::ApplyDanceModeSpec() {
  if (commandLine.HasOwnQuality()) return;
  const GameConst::DanceModeSpec level = DanceModeSpec();
  if (level != GameConst::DanceModeSpec::None) ApplyQualityLevelBySpec(level);
}
void SavedPlayer::SetDanceModeSpec(GameConst::DanceModeSpec value) {
  Keep(Settings().livePerformanceLevel, value);
  ApplyQualityLevelBySpec(value);
}
void SavedPlayer::SetDanceModeSpecMV(GameConst::DanceModeSpec value) {
  Keep(Settings().mvPerformanceLevel, value);
  ApplyQualityLevelBySpec(value);
}
GameConst::DanceMode SavedPlayer::GetDanceMode(GameConst::DanceModeSpec level) {
  using enum GameConst::DanceModeSpec;
  return level == Low2D || level == High2D ? GameConst::DanceMode::Mode2D : GameConst::DanceMode::Mode3D;
}
}  // namespace Live
