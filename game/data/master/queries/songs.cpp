#include "game/data/master/queries/songs.h"

namespace Live::MasterLivePlayTargetUtility {
using Target = MasterLivePlayTarget;

// The best rank whose condition is met.
template <auto... Conditions> static ScoreRankType RankOf(int livePlayId, int value) {
  const Target* target = FetchMasterLivePlayTarget(livePlayId);
  if (!target) return ScoreRankType::NONE;
  int rank = 0;
  for (const int condition : {target->*Conditions...}) {
    if (value >= condition) return ScoreRankType(rank);
    ++rank;
  }
  return ScoreRankType::NONE;
}
ScoreRankType GetComboRank(int livePlayId, int value) {
  return RankOf<&Target::ComboConditionS, &Target::ComboConditionA, &Target::ComboConditionB, &Target::ComboConditionC>(
      livePlayId, value);
}
ScoreRankType GetScoreRank(int livePlayId, int value) {
  return RankOf<&Target::ScoreConditionS, &Target::ScoreConditionA, &Target::ScoreConditionB, &Target::ScoreConditionC>(
      livePlayId, value);
}
ScoreRankType GetPlayCountRank(int livePlayId, int value) {
  return RankOf<&Target::PlayCountConditionS, &Target::PlayCountConditionA, &Target::PlayCountConditionB,
                &Target::PlayCountConditionC>(livePlayId, value);
}
}  // namespace Live::MasterLivePlayTargetUtility
