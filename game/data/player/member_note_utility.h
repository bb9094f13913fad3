// Notes about the idols: comics and secrets. Lists show them by idol, and loading screens show one by chance.
#pragma once

#include <functional>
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
// All that can be shown now. The server knows which ones the player has read.
std::vector<MemberNotePlayerData> CreateMemberNotePlayerDataList(const std::vector<int>& readMemberNoteIds);
std::vector<MemberNoteSelectData> CreateMemberNoteSelectDataList(const std::vector<MemberNotePlayerData>& notes);
std::vector<MemberNoteSelectData> FilterMemberNoteSelectDataByTeamId(const std::vector<MemberNoteSelectData>& all,
                                                                     int teamId);  // 0: all
std::vector<MemberNotePlayerData> FetchListByMemberNoteType(const std::vector<MemberNotePlayerData>& all,
                                                            MemberNoteType type);

const MasterMemberNote* GetRandomMemberNote();  // none: there are none yet
// Downloads the picture of a note; `done` is called in any case.
void DownloadPicture(const MasterMemberNote& note, std::function<void()> done);

// One of the keys, each as likely as its weight; the usual value without any weights.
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
