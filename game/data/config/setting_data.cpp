#include "game/data/config/setting_data.h"

#include "engine/maths.h"

namespace Live {
int SettingData::CheckClamp(int SettingData::*setting, int value) {
  using namespace SettingConst;
  using Self = SettingData;
  static constexpr struct {
    int Self::*setting;
    int least, most;
  } bounds[] = {{&Self::systemBgmVolume, MinSystemVolume, MaxSystemVolume},
                {&Self::systemSeVolume, MinSystemVolume, MaxSystemVolume},
                {&Self::systemVoiceVolume, MinSystemVolume, MaxSystemVolume},
                {&Self::liveBgmVolume, MinLiveVolume, MaxLiveVolume},
                {&Self::liveSeVolume, MinLiveVolume, MaxLiveVolume},
                {&Self::liveVoiceVolume, MinLiveVolume, MaxLiveVolume},
                {&Self::liveInterludeVolume, MinLiveVolume, MaxLiveVolume},
                {&Self::mvBgmVolume, MinMvVolume, MaxMvVolume},
                {&Self::mvVoiceVolume, MinMvVolume, MaxMvVolume},
                {&Self::rhythmTiming, MinRhythmTiming, MaxRhythmTiming},
                {&Self::iconTiming, MinIconTiming, MaxIconTiming},
                {&Self::liveSceneBrightness, MinLiveSceneBrightness, MaxLiveSceneBrightness}};
  for (const auto& [its, least, most] : bounds) {
    if (its != setting) continue;
    const int clamped = Clamp(value, least, most);
    Assert(clamped == value, "[Execute Clamp] value:{0}, result:{1} ", value, clamped);
    return clamped;
  }
  return value;  // an id
}
}  // namespace Live
