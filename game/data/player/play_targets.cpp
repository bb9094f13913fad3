#include "game/data/player/play_targets.h"

#include "game/data/master/queries/songs.h"

namespace Live::MusicPlayTargetUtility {
using Target = MasterLivePlayTarget;
using Reward = MasterMusicOnceReward;

static bool Exists(Category category, Rank rank) {
  return category >= Category::Score && category <= Category::Clear && rank >= Rank::C && rank <= Rank::S;
}
// The entry of a table with a row for each category and a column for each rank.
static auto Entry(const auto& table, Category category, Rank rank) {
  return table[size_t(category) - 1][size_t(rank) - 1];
}

int GetPlayTargetProgressValueBySaveData(const MusicPlayerData* music, Category category) {
  if (!music || !music->SaveData) return 0;
  switch (category) {
    case Category::Score: return music->SaveData->MaxScore;
    case Category::Combo: return music->SaveData->MaxCombo;
    case Category::Clear: return music->SaveData->StageClearCount;
    default: return 0;
  }
}

int GetPlayTargetRankValue(const Target* target, Category category, Rank rank) {
  static constexpr int Target::*conditions[3][4] = {
      {&Target::ScoreConditionC, &Target::ScoreConditionB, &Target::ScoreConditionA, &Target::ScoreConditionS},
      {&Target::ComboConditionC, &Target::ComboConditionB, &Target::ComboConditionA, &Target::ComboConditionS},
      {&Target::PlayCountConditionC, &Target::PlayCountConditionB, &Target::PlayCountConditionA,
       &Target::PlayCountConditionS}};
  return target && Exists(category, rank) ? target->*Entry(conditions, category, rank) : 0;
}

Rank GetPlayTargetProgress(const Target* target, Category category, int value) {
  for (const Rank rank : {Rank::S, Rank::A, Rank::B, Rank::C})
    if (const int needed = GetPlayTargetRankValue(target, category, rank); needed > 0 && value >= needed) return rank;
  return Rank::NONE;
}
Rank GetPlayTargetProgress(const MusicPlayerData* music, Category category) {
  return music ? GetPlayTargetProgress(music->MasterLivePlayTarget(), category,
                                       GetPlayTargetProgressValueBySaveData(music, category))
               : Rank::NONE;
}

ItemDataSimple GetPlayTargetRewardItemData(DifficultyType difficulty, Category category, Rank rank) {
  struct Columns {
    int Reward::*type, Reward::*condition;
  };
#define RANKS(Name)                                                      \
  {                                                                      \
    {&Reward::Name##RewardTypeC, &Reward::Name##RewardConditionC},       \
        {&Reward::Name##RewardTypeB, &Reward::Name##RewardConditionB},   \
        {&Reward::Name##RewardTypeA, &Reward::Name##RewardConditionA}, { \
      &Reward::Name##RewardTypeS, &Reward::Name##RewardConditionS        \
    }                                                                    \
  }
  static constexpr Columns columns[3][4] = {RANKS(Score), RANKS(Combo), RANKS(PlayCount)};
#undef RANKS
  const Reward* const reward = MasterMusicOnceRewardUtility::Fetch(int(difficulty));
  if (!reward || !Exists(category, rank)) return {};
  const Columns column = Entry(columns, category, rank);
  return {ItemType(reward->*column.type), reward->*column.condition};
}
}  // namespace Live::MusicPlayTargetUtility
