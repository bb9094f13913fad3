// The tables of friendships between idols.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// A friendship level.
struct MasterFriendshipLevel {
  static constexpr std::string_view tableName = "master_friendship_level";
  int FriendshipLevel = 0;
  int RequirePoint = 0;  // points to the next level
  int TotalPoint = 0;    // points from the first level to this one
  FIELDS(MasterFriendshipLevel, FriendshipLevel, RequirePoint, TotalPoint)
};

// The initial friendship level between two idols.
struct MasterFriendshipDefault {
  static constexpr std::string_view tableName = "master_friendship_default";
  int CharacterId = 0;
  int FriendshipDefaultNum = 0;
  int TargetCharacterId = 0;
  FIELDS(MasterFriendshipDefault, CharacterId, FriendshipDefaultNum, TargetCharacterId)
};

// The initial values of friendships.
struct MasterFriendshipDef {
  static constexpr std::string_view tableName = "master_friendship_def";
  int CharacterId = 0;
  int FriendshipDefValue = 0;
  int CharacterIdReceive = 0;
  FIELDS(MasterFriendshipDef, CharacterId, FriendshipDefValue, CharacterIdReceive)
};

// A step of friendships. A friendship is at the last step whose level it has reached.
struct MasterFriendshipClassBase {
  static constexpr std::string_view tableName = "master_friendship_class_base";
  std::string StepCount;           // "step1" to "step6", of MasterFriendshipClass
  int FriendshipConditionMin = 0;  // the friendship level that it needs
  int IconType = 0;                // of the arrow between the two
  FIELDS(MasterFriendshipClassBase, StepCount, FriendshipConditionMin, IconType)
};

// The names of a friendship at each step, as ids of MasterFriendshipClassData.
struct MasterFriendshipClass {
  static constexpr std::string_view tableName = "master_friendship_class";
  int CharacterId = 0;
  int TargetCharacterId = 0;
  int Step1 = 0, Step2 = 0, Step3 = 0, Step4 = 0, Step5 = 0, Step6 = 0;
  FIELDS(MasterFriendshipClass, CharacterId, TargetCharacterId, Step1, Step2, Step3, Step4, Step5, Step6)
};

// The name of a relation, like "Good friends".
struct MasterFriendshipClassData {
  static constexpr std::string_view tableName = "master_friendship_class_data";
  int FriendshipClassDataId = 0;
  std::string MbNameId;

  std::string Name() const { return TextOf(MbNameId); }
  FIELDS(MasterFriendshipClassData, FriendshipClassDataId, MbNameId)
};

// The reward for a friendship that reaches a level.
struct MasterFriendshipReward {
  static constexpr std::string_view tableName = "master_friendship_reward";
  int FriendshipRewardId = 0;
  int CharacterId = 0;
  int TargetCharacterId = 0;
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  std::string MbClearConditionsTextId;
  int ClearCondition = 0;
  std::string Argument;
  int64_t StartTime = 0;

  std::string ClearConditionsText() const { return TextOf(MbClearConditionsTextId); }
  FIELDS(MasterFriendshipReward, FriendshipRewardId, CharacterId, TargetCharacterId, RewardType, RewardId, RewardCount,
         MbClearConditionsTextId, ClearCondition, Argument, StartTime)
};
}  // namespace Live
