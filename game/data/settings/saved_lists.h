// Questions about what the device has saved, and a record beside it.
#pragma once

#include <algorithm>

#include "game/data/settings/local_data.h"

namespace Live {
inline bool IsStackedData(const MemberNoteBrowsedData& notes, int memberNoteId) {
  return std::ranges::count(notes.stackMemberNoteId, memberNoteId);
}
inline bool IsSavedData(const MemberNoteBrowsedData& notes, int memberNoteId) {
  return std::ranges::count(notes.savedMemberNoteId, memberNoteId);
}
inline bool IsAddedReleasedData(const MusicReleaseData& songs, int livePlayId) {
  return std::ranges::count(songs.releasedLivePlayId, livePlayId);
}
inline bool IsAddedBrowsedData(const MusicReleaseData& songs, int livePlayId) {
  return std::ranges::count(songs.browsedLivePlayId, livePlayId);
}

inline void ResetDefault(GachaSettingData& target) { target.CopyData({}); }

// When the login bonuses came last, and when the next ones are there. The saved data do not contain it.
struct LoginBonusTmpData : VX::LocalSaveData {
  int64_t noobLoginBonusLastTime = 0, noobLoginBonusGetAvailableTime = 0;
  int64_t eventLoginBonusLastTime = 0, eventLoginBonusGetAvailableTime = 0;
  int64_t dailyLoginBonusLastTime = 0, dailyLoginBonusGetAvailableTime = 0;
  FIELDS_OF(LoginBonusTmpData, VX::LocalSaveData, noobLoginBonusLastTime, noobLoginBonusGetAvailableTime,
            eventLoginBonusLastTime, eventLoginBonusGetAvailableTime, dailyLoginBonusLastTime,
            dailyLoginBonusGetAvailableTime)

  void SetAvailableTimes(int64_t now) {
    using Data = LoginBonusTmpData;
    for (const auto time : {&Data::noobLoginBonusGetAvailableTime, &Data::eventLoginBonusGetAvailableTime,
                            &Data::dailyLoginBonusGetAvailableTime})
      Set(time, now);
  }
};
}  // namespace Live
