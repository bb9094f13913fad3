/*
 * Keeps the player's settings within their limits, through one table that pairs number settings
 * with their least and most values. A value that is being set passes through CheckClamp, which
 * reports a correction, while KeepWithinBounds corrects a whole object without a report. Both
 * leave numbers that have no row in the table as they are.
 */
#include "game/data/settings/setting_data.h"

#include <algorithm>

#include "engine/maths.h"

namespace Live {
using namespace SettingConst;

namespace {
struct Bounds {
  int SettingData::*setting;
  int least, most;
};
constexpr Bounds bounds[] = {{&SettingData::systemBgmVolume, MinSystemVolume, MaxSystemVolume},
                             {&SettingData::systemSeVolume, MinSystemVolume, MaxSystemVolume},
                             {&SettingData::systemVoiceVolume, MinSystemVolume, MaxSystemVolume},
                             {&SettingData::liveBgmVolume, MinLiveVolume, MaxLiveVolume},
                             {&SettingData::liveSeVolume, MinLiveVolume, MaxLiveVolume},
                             {&SettingData::liveVoiceVolume, MinLiveVolume, MaxLiveVolume},
                             {&SettingData::liveInterludeVolume, MinLiveVolume, MaxLiveVolume},
                             {&SettingData::mvBgmVolume, MinMvVolume, MaxMvVolume},
                             {&SettingData::mvVoiceVolume, MinMvVolume, MaxMvVolume},
                             {&SettingData::rhythmTiming, MinRhythmTiming, MaxRhythmTiming},
                             {&SettingData::iconTiming, MinIconTiming, MaxIconTiming},
                             {&SettingData::liveSceneBrightness, MinLiveSceneBrightness, MaxLiveSceneBrightness}};
}  // namespace

int SettingData::CheckClamp(int SettingData::*setting, int value) {
  const auto found = std::ranges::find(bounds, setting, &Bounds::setting);
  // allCommonNoteSpeed has no row either, so its noSpeed, INT_MIN, passes unchanged.
  if (found == std::end(bounds)) return value;  // an id
  const int clamped = Clamp(value, found->least, found->most);
  Assert(clamped == value, "[Execute Clamp] value:{0}, result:{1} ", value, clamped);
  return clamped;
}

void SettingData::KeepWithinBounds() {
  // A saved rhythmTiming of 45 becomes 30.
  for (const auto& [setting, least, most] : bounds) this->*setting = Clamp(this->*setting, least, most);
  // An enumerator outside of 0 to last goes back to its default and not to the nearest one: a
  // liveRhythmIconSize of 3 becomes Medium, not Large. This needs last to be the enumerator with
  // the highest number.
  const auto check = [this, usual = SettingData()](auto SettingData::*setting, auto last) {
    if (this->*setting < decltype(last)() || this->*setting > last) this->*setting = usual.*setting;
  };
  check(&SettingData::screenOrientation, ScreenOrientation::LeftSideToTop);
  check(&SettingData::language, GameConst::Language::Taiwan);
  check(&SettingData::liveRhythmIconSize, RhythmIconSize::Large);
  check(&SettingData::livePerformanceLevel, GameConst::DanceModeSpec::Worst3D);
  check(&SettingData::mvFrameRate, MvFrameRateLevel::Fps30);
  check(&SettingData::mvPerformanceLevel, GameConst::DanceModeSpec::Worst3D);
}
}  // namespace Live
