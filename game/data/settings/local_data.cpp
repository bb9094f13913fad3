#include "game/data/settings/local_data.h"

#include <algorithm>
#include <unordered_set>

namespace Live {
void MemberNoteBrowsedData::AddStackData(int memberNoteId) {
  if (memberNoteId <= 0 || std::ranges::count(stackMemberNoteId, memberNoteId) ||
      std::ranges::count(savedMemberNoteId, memberNoteId))
    return;
  stackMemberNoteId.push_back(memberNoteId);
  isSaveFlag = true;
}
void MemberNoteBrowsedData::MoveStackToSaveData(const std::vector<int>& sentMemberNotes) {
  std::erase_if(stackMemberNoteId, [&](int id) { return std::ranges::count(sentMemberNotes, id); });
  for (const int id : sentMemberNotes)
    if (!std::ranges::count(savedMemberNoteId, id)) savedMemberNoteId.push_back(id);
  isSaveFlag = true;
}

void MusicReleaseData::AddReleasedData(const std::vector<int>& livePlayIds) {
  std::unordered_set<int> known(releasedLivePlayId.begin(), releasedLivePlayId.end());
  known.insert(browsedLivePlayId.begin(), browsedLivePlayId.end());
  for (const int id : livePlayIds)
    if (known.insert(id).second) {
      releasedLivePlayId.push_back(id);
      isSaveFlag = true;
    }
}
void MusicReleaseData::MoveBrowsedData() {
  browsedLivePlayId.insert(browsedLivePlayId.end(), releasedLivePlayId.begin(), releasedLivePlayId.end());
  releasedLivePlayId.clear();
  isSaveFlag = true;
}
void MusicReleaseData::AddBrowsedData(const std::vector<int>& livePlayIds) {
  if (browsedLivePlayId.empty()) return;  // the songs of a new player are no news anywhere
  std::erase_if(releasedLivePlayId, [&](int id) { return std::ranges::count(livePlayIds, id); });
  for (const int id : livePlayIds)
    if (!std::ranges::count(browsedLivePlayId, id)) browsedLivePlayId.push_back(id);
  isSaveFlag = true;
}
}  // namespace Live
