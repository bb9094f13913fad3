/*
 * Moves ids from a waiting list to a finished one, for member notes and for released songs. The
 * methods that add to a waiting list look in both lists first, so an id that is finished does not
 * come back as news. They change only the records in memory.
 */
#include "game/data/settings/local_data.h"

#include <algorithm>
#include <unordered_set>

namespace Live {
static bool Contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

bool MemberNoteBrowsedData::IsStackedData(int memberNoteId) const { return Contains(stackMemberNoteId, memberNoteId); }
bool MemberNoteBrowsedData::IsSavedData(int memberNoteId) const { return Contains(savedMemberNoteId, memberNoteId); }
void MemberNoteBrowsedData::AddStackData(int memberNoteId) {
  if (memberNoteId <= 0 || IsStackedData(memberNoteId) || IsSavedData(memberNoteId)) return;
  stackMemberNoteId.push_back(memberNoteId);
}
void MemberNoteBrowsedData::RemoveStackData(const std::vector<int>& sentMemberNotes) {
  std::erase_if(stackMemberNoteId, [&](int id) { return Contains(sentMemberNotes, id); });
}
void MemberNoteBrowsedData::AddSaveData(const std::vector<int>& sentMemberNotes) {
  // IsSavedData is asked again for each id, so one that occurs twice in sentMemberNotes is added
  // once.
  for (const int id : sentMemberNotes)
    if (!IsSavedData(id)) savedMemberNoteId.push_back(id);
}

bool MusicReleaseData::IsAddedReleasedData(int livePlayId) const { return Contains(releasedLivePlayId, livePlayId); }
bool MusicReleaseData::IsAddedBrowsedData(int livePlayId) const { return Contains(browsedLivePlayId, livePlayId); }
void MusicReleaseData::AddReleasedData(const std::vector<int>& livePlayIds) {
  std::unordered_set<int> known(releasedLivePlayId.begin(), releasedLivePlayId.end());
  known.insert(browsedLivePlayId.begin(), browsedLivePlayId.end());
  // The insertion fails for known ids and for repeats within the argument: {7, 8, 7} appends 7 and
  // 8.
  for (const int id : livePlayIds)
    if (known.insert(id).second) releasedLivePlayId.push_back(id);
}
void MusicReleaseData::MoveBrowsedData() {
  // No check for duplicates is needed, as AddReleasedData skips ids that are browsed already.
  browsedLivePlayId.insert(browsedLivePlayId.end(), releasedLivePlayId.begin(), releasedLivePlayId.end());
  releasedLivePlayId.clear();
}
void MusicReleaseData::AddBrowsedData(const std::vector<int>& livePlayIds) {
  if (browsedLivePlayId.empty()) return;  // the songs of a new player are no news anywhere
  // The ids leave the released list first, or a song would stand in both.
  std::erase_if(releasedLivePlayId, [&](int id) { return Contains(livePlayIds, id); });
  for (const int id : livePlayIds)
    if (!IsAddedBrowsedData(id)) browsedLivePlayId.push_back(id);
}

void LoginBonusTmpData::SetAvailableTimes(int64_t now) {
  noobLoginBonusGetAvailableTime = eventLoginBonusGetAvailableTime = dailyLoginBonusGetAvailableTime = now;
}
}  // namespace Live
