// How idols get on with each other.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// From level to level.
struct MasterFriendshipLevel {
  static constexpr std::string_view tableName = "master_friendship_level";
  int FriendshipLevel = 0;
  int RequirePoint = 0;  // to the next one
  int TotalPoint = 0;    // from the first one to this one
  FIELDS(MasterFriendshipLevel, FriendshipLevel, RequirePoint, TotalPoint)
};

// The level at which an idol begins with another one.
struct MasterFriendshipDefault {
  static constexpr std::string_view tableName = "master_friendship_default";
  int CharacterId = 0;
  int FriendshipDefaultNum = 0;
  int TargetCharacterId = 0;
  FIELDS(MasterFriendshipDefault, CharacterId, FriendshipDefaultNum, TargetCharacterId)
};

// Values with which friendships begin.
struct MasterFriendshipDef {
  static constexpr std::string_view tableName = "master_friendship_def";
  int CharacterId = 0;
  int FriendshipDefValue = 0;
  int CharacterIdReceive = 0;
  FIELDS(MasterFriendshipDef, CharacterId, FriendshipDefValue, CharacterIdReceive)
};

// Which step a friendship has reached: the last row whose level it has.
struct MasterFriendshipClassBase {
  static constexpr std::string_view tableName = "master_friendship_class_base";
  std::string StepCount;           // "step1" to "step6", of MasterFriendshipClass
  int FriendshipConditionMin = 0;  // friendship level
  int IconType = 0;                // of the arrow between the two
  FIELDS(MasterFriendshipClassBase, StepCount, FriendshipConditionMin, IconType)
};

// What the two are to each other at each step: ids of MasterFriendshipClassData.
struct MasterFriendshipClass {
  static constexpr std::string_view tableName = "master_friendship_class";
  int CharacterId = 0;
  int TargetCharacterId = 0;
  int Step1 = 0, Step2 = 0, Step3 = 0, Step4 = 0, Step5 = 0, Step6 = 0;
  FIELDS(MasterFriendshipClass, CharacterId, TargetCharacterId, Step1, Step2, Step3, Step4, Step5, Step6)
};

// "Good friends"
struct MasterFriendshipClassData {
  static constexpr std::string_view tableName = "master_friendship_class_data";
  int FriendshipClassDataId = 0;
  std::string MbNameId;

  std::string Name() const { return TextOf(MbNameId); }
  FIELDS(MasterFriendshipClassData, FriendshipClassDataId, MbNameId)
};

// What the player gets when two idols have come so far.
struct MasterFriendshipReward {
  static constexpr std::string_view tableName = "master_friendship_reward";
  int FriendshipRewardId = 0;
  int CharacterId = 0;
  int TargetCharacterId = 0;
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  std::string MbClearConditionsTextId;
  int ClearCondition = 0;
  std::string Argument;
  int StartTime = 0;

  std::string ClearConditionsText() const { return TextOf(MbClearConditionsTextId); }
  FIELDS(MasterFriendshipReward, FriendshipRewardId, CharacterId, TargetCharacterId, RewardType, RewardId, RewardCount,
         MbClearConditionsTextId, ClearCondition, Argument, StartTime)
};
}  // namespace Live
