#include "game/data/player/member_note_utility.h"

#include <algorithm>
#include <unordered_set>

#include "engine/maths.h"
#include "game/data/master/queries/characters.h"
#include "game/data/session/server_clock.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
static int64_t Time() { return ServerClock::CurrentTimeNum(); }

std::vector<MemberNotePlayerData> MemberNoteUtility::CreateMemberNotePlayerDataList(
    const std::vector<int>& readMemberNoteIds) {
  const std::unordered_set<int> read(readMemberNoteIds.begin(), readMemberNoteIds.end());
  std::vector<MemberNotePlayerData> notes;
  for (const MasterMemberNote* note : MasterMemberNoteUtility::FetchDisplayableAll(Time()))
    notes.push_back({read.contains(note->MemberNoteId), note});
  return notes;
}
std::vector<MemberNoteSelectData> MemberNoteUtility::CreateMemberNoteSelectDataList(
    const std::vector<MemberNotePlayerData>& notes) {
  std::vector<MemberNoteSelectData> all;
  for (const MasterCharacter* character : MasterCharacterUtility::FetchDisplayableAll(Time())) {
    MemberNoteSelectData& hers = all.emplace_back(MemberNoteSelectData{character, {}});
    for (const MemberNotePlayerData& note : notes)
      if (note.Master->CharacterId == character->CharacterId) hers.PlayerDataList.push_back(note);
  }
  return all;
}
std::vector<MemberNoteSelectData> MemberNoteUtility::FilterMemberNoteSelectDataByTeamId(
    const std::vector<MemberNoteSelectData>& all, int teamId) {
  std::vector<MemberNoteSelectData> team;
  std::ranges::copy_if(all, std::back_inserter(team), [teamId](const MemberNoteSelectData& hers) {
    return !teamId || hers.MasterCharacter->TeamId == teamId;
  });
  return team;
}
std::vector<MemberNotePlayerData> MemberNoteUtility::FetchListByMemberNoteType(
    const std::vector<MemberNotePlayerData>& all, MemberNoteType type) {
  std::vector<MemberNotePlayerData> notes;
  std::ranges::copy_if(all, std::back_inserter(notes), [type](const MemberNotePlayerData& note) {
    return MemberNoteType(note.Master->MemberNoteType) == type;
  });
  return notes;
}

const MasterMemberNote* MemberNoteUtility::GetRandomMemberNote() {
  // Those that are open to players who have not finished the tutorial.
  static constexpr int tutorialMemberNoteIds[] = {1110001, 1210001, 1310001, 1410001, 1510001,
                                                  1120001, 1220001, 1320001, 1420001, 1520001};
  std::vector<const MasterMemberNote*> notes = MasterMemberNoteUtility::FetchDisplayableAll(Time());
  if (!LocalDataManager::Instance()->FlagSaveManager().IsFlag("Tutorial", {1}))
    std::erase_if(notes, [](const MasterMemberNote* note) {
      return !std::ranges::count(tutorialMemberNoteIds, note->MemberNoteId);
    });
  return notes.empty() ? nullptr : notes[size_t(RandomInt(0, int(notes.size())))];
}
}  // namespace Live
