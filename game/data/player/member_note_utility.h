// Member notes: comics and secrets about the idols. Lists group them by idol, and loading screens show a random one.
#pragma once

#include <utility>
#include <vector>

#include "engine/maths.h"
#include "game/data/master/tables/characters.h"

namespace Live {
enum class MemberNoteType { Comic = 1, Secret };
NAMES(MemberNoteType, Comic, Secret)

struct MemberNotePlayerData {
  bool IsRead = false;
  const MasterMemberNote* Master = nullptr;
};
struct MemberNoteSelectData {
  const Live::MasterCharacter* MasterCharacter = nullptr;
  std::vector<MemberNotePlayerData> PlayerDataList;
};

namespace MemberNoteUtility {
// Returns all notes that can be shown now. The server sends the ids of those that the player has read.
std::vector<MemberNotePlayerData> CreateMemberNotePlayerDataList(const std::vector<int>& readMemberNoteIds);
std::vector<MemberNoteSelectData> CreateMemberNoteSelectDataList(const std::vector<MemberNotePlayerData>& notes);
// With 0 for the team, all of them stay.
std::vector<MemberNoteSelectData> FilterMemberNoteSelectDataByTeamId(const std::vector<MemberNoteSelectData>& all,
                                                                     int teamId);
std::vector<MemberNotePlayerData> FetchListByMemberNoteType(const std::vector<MemberNotePlayerData>& all,
                                                            MemberNoteType type);

const MasterMemberNote* GetRandomMemberNote();  // null if there are no notes
// One of the keys. The number beside it is its probability relative to the others; T() if all are 0.
template <class T> T GetRandomFromProbability(const std::vector<std::pair<T, int>>& weights) {
  int all = 0;
  for (const auto& [key, weight] : weights) all += weight;
  int drawn = all ? RandomInt(0, all) : 0;
  for (const auto& [key, weight] : weights)
    if ((drawn -= weight) < 0) return key;
  return {};
}
}  // namespace MemberNoteUtility
}  // namespace Live
