// The tables of live rewards. The game uses only the first one; the others are for the server.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// The reward for reaching a rank for the first time. A type is an ItemType, a condition the id or the amount.
struct MasterMusicOnceReward {
  static constexpr std::string_view tableName = "master_music_once_reward";
  int Difficulty = 0;  // DifficultyType
  int ComboRewardTypeC = 0, ComboRewardConditionC = 0;
  int ComboRewardTypeB = 0, ComboRewardConditionB = 0;
  int ComboRewardTypeA = 0, ComboRewardConditionA = 0;
  int ComboRewardTypeS = 0, ComboRewardConditionS = 0;
  int ScoreRewardTypeC = 0, ScoreRewardConditionC = 0;
  int ScoreRewardTypeB = 0, ScoreRewardConditionB = 0;
  int ScoreRewardTypeA = 0, ScoreRewardConditionA = 0;
  int ScoreRewardTypeS = 0, ScoreRewardConditionS = 0;
  int PlayCountRewardTypeC = 0, PlayCountRewardConditionC = 0;
  int PlayCountRewardTypeB = 0, PlayCountRewardConditionB = 0;
  int PlayCountRewardTypeA = 0, PlayCountRewardConditionA = 0;
  int PlayCountRewardTypeS = 0, PlayCountRewardConditionS = 0;
  FIELDS(MasterMusicOnceReward, Difficulty, ComboRewardTypeC, ComboRewardConditionC, ComboRewardTypeB,
         ComboRewardConditionB, ComboRewardTypeA, ComboRewardConditionA, ComboRewardTypeS, ComboRewardConditionS,
         ScoreRewardTypeC, ScoreRewardConditionC, ScoreRewardTypeB, ScoreRewardConditionB, ScoreRewardTypeA,
         ScoreRewardConditionA, ScoreRewardTypeS, ScoreRewardConditionS, PlayCountRewardTypeC,
         PlayCountRewardConditionC, PlayCountRewardTypeB, PlayCountRewardConditionB, PlayCountRewardTypeA,
         PlayCountRewardConditionA, PlayCountRewardTypeS, PlayCountRewardConditionS)
};

// The probability of each rarity of a reward.
struct MasterMusicRewardBase {
  static constexpr std::string_view tableName = "master_music_reward_base";
  int Difficulty = 0;  // DifficultyType
  int RewardType = 0;
  int CardRarityN = 0, CardRarityNPlus = 0, CardRarityR = 0, CardRarityRPlus = 0;
  int CardRaritySr = 0, CardRaritySrPlus = 0, CardRarityUr = 0, CardRarityUrPlus = 0;
  int ItemRarityN = 0, ItemRarityR = 0, ItemRaritySr = 0, ItemRarityUr = 0;
  int TicketRarityN = 0, TicketRarityR = 0, TicketRaritySr = 0, TicketRarityUr = 0;
  FIELDS(MasterMusicRewardBase, Difficulty, RewardType, CardRarityN, CardRarityNPlus, CardRarityR, CardRarityRPlus,
         CardRaritySr, CardRaritySrPlus, CardRarityUr, CardRarityUrPlus, ItemRarityN, ItemRarityR, ItemRaritySr,
         ItemRarityUr, TicketRarityN, TicketRarityR, TicketRaritySr, TicketRarityUr)
};

// The source of the reward for each occasion. Type 1 uses the MasterMusicRewardTable with this id, and type 2 one that
// the MasterRewardNormalTable of the live lists.
struct MasterRewardPattern {
  int RewardCard = 0, RewardTypeCard = 0;
  int RewardItem = 0, RewardTypeItem = 0;
  int RewardComboC = 0, RewardTypeComboC = 0;
  int RewardScoreA = 0, RewardTypeScoreA = 0;
  int RewardFever = 0, RewardTypeFever = 0;
  int RewardCampaign = 0, RewardTypeCampaign = 0;
  int RewardLimitBreakNormal = 0, RewardTypeLimitBreakNormal = 0;
  int RewardLimitBreakRare = 0, RewardTypeLimitBreakRare = 0;
  int RewardEvent1 = 0, RewardTypeEvent1 = 0;
  int RewardEvent2 = 0, RewardTypeEvent2 = 0;
  FIELDS(MasterRewardPattern, RewardCard, RewardTypeCard, RewardItem, RewardTypeItem, RewardComboC, RewardTypeComboC,
         RewardScoreA, RewardTypeScoreA, RewardFever, RewardTypeFever, RewardCampaign, RewardTypeCampaign,
         RewardLimitBreakNormal, RewardTypeLimitBreakNormal, RewardLimitBreakRare, RewardTypeLimitBreakRare,
         RewardEvent1, RewardTypeEvent1, RewardEvent2, RewardTypeEvent2)
};

// The rewards of an ordinary day.
struct MasterMusicRewardPattern : MasterRewardPattern {
  static constexpr std::string_view tableName = "master_music_reward_pattern";
  int MusicId = 0;
  FIELDS_OF(MasterMusicRewardPattern, MasterRewardPattern, MusicId)
};

// The rewards during a campaign.
struct MasterCampaignRewardPattern : MasterRewardPattern {
  static constexpr std::string_view tableName = "master_campaign_reward_pattern";
  int MusicId = 0;
  FIELDS_OF(MasterCampaignRewardPattern, MasterRewardPattern, MusicId)
};

// One possible reward. Its chance and amount depend on the attribute of the song.
struct MasterMusicRewardTable {
  static constexpr std::string_view tableName = "master_music_reward_table";
  int RewardId = 0;
  int ItemType = 0;
  int Rarity = 0;
  int Attribute = 0;  // AttributeType
  int PrettyRewardRate = 0, CoolRewardRate = 0, ActiveRewardRate = 0, AllAttributeRewardRate = 0;
  int PrettyItemRate = 0, CoolItemRate = 0, ActiveItemRate = 0, AllAttributeItemRate = 0;
  int AllItemRate = 0, TicketTableRate = 0, CardAndTicketRate = 0, CardAndItemRate = 0, ItemAndTicketRate = 0,
      AllTableRate = 0;
  int AddTable1 = 0, AddTable2 = 0;
  int AddEventTable1 = 0, AddEventTable2 = 0;
  int64_t StartTime = 0, EndTime = 0;
  FIELDS(MasterMusicRewardTable, RewardId, ItemType, Rarity, Attribute, PrettyRewardRate, CoolRewardRate,
         ActiveRewardRate, AllAttributeRewardRate, PrettyItemRate, CoolItemRate, ActiveItemRate, AllAttributeItemRate,
         AllItemRate, TicketTableRate, CardAndTicketRate, CardAndItemRate, ItemAndTicketRate, AllTableRate, AddTable1,
         AddTable2, AddEventTable1, AddEventTable2, StartTime, EndTime)
};

// A table without columns.
struct MasterMusicNormalReward {
  static constexpr std::string_view tableName = "master_music_normal_reward";
  FIELDS(MasterMusicNormalReward)
};

// The ten reward tables of a live, one of which is chosen at random.
struct MasterRewardNormalTable {
  static constexpr std::string_view tableName = "master_reward_normal_table";
  int LiveplayId = 0;
  int RewardPattern1 = 0, RewardPattern2 = 0, RewardPattern3 = 0, RewardPattern4 = 0, RewardPattern5 = 0;
  int RewardPattern6 = 0, RewardPattern7 = 0, RewardPattern8 = 0, RewardPattern9 = 0, RewardPattern10 = 0;
  FIELDS(MasterRewardNormalTable, LiveplayId, RewardPattern1, RewardPattern2, RewardPattern3, RewardPattern4,
         RewardPattern5, RewardPattern6, RewardPattern7, RewardPattern8, RewardPattern9, RewardPattern10)
};
}  // namespace Live
