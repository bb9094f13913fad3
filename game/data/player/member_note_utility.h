// Member notes: comics and secrets about the idols. Lists group them by idol, and loading screens show a random one.
#pragma once

#include <span>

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
std::vector<MemberNoteSelectData> FilterMemberNoteSelectDataByTeamId(const std::vector<MemberNoteSelectData>& all,
                                                                     int teamId);  // 0: all teams
std::vector<MemberNotePlayerData> FetchListByMemberNoteType(const std::vector<MemberNotePlayerData>& all,
                                                            MemberNoteType type);

const MasterMemberNote* GetRandomMemberNote();  // null if there are no notes

// Returns a random key. Its weight determines its probability; without any weights the result is a default value.
template <class Key> Key GetRandomFromProbability(std::span<const std::pair<Key, int>> weights) {
  int total = 0;
  for (const auto& [key, weight] : weights) total += weight;
  int rest = total > 0 ? RandomInt(0, total) : 0;
  for (const auto& [key, weight] : weights)
    if ((rest -= weight) < 0) return key;
  return {};
}
}  // namespace MemberNoteUtility
}  // namespace Live
