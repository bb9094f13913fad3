// The player's idols with their costumes and friendships.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerCharacter {
  int CharacterId = 0;
  int WearCostumeId = 0;  // a negative id leaves the costume as it is
  std::vector<int> CostumeIdList;
  FIELDS(PlayerCharacter, CharacterId, WearCostumeId, CostumeIdList)
};
struct PlayerCharacterCostumeWear {
  int CharacterId = 0;
  int WearCostumeId = 0;  // a negative id leaves the costume as it is
  FIELDS(PlayerCharacterCostumeWear, CharacterId, WearCostumeId)
};

// How much an idol likes another one. The opposite direction has its own points and level.
struct PlayerMemberRelation {
  int TargetCharacterId = 0;
  int Point = 0;
  int FriendshipLevel = 0;
  int64_t UpdateTime = 0;
  FIELDS(PlayerMemberRelation, TargetCharacterId, Point, FriendshipLevel, UpdateTime)
};
struct PlayerCharacterFriendship {
  int CharacterId = 0;
  std::vector<PlayerMemberRelation> FriendshipList;
  FIELDS(PlayerCharacterFriendship, CharacterId, FriendshipList)
};
struct PlayerMemberRelationCharacter {
  int CharacterId = 0, TargetCharacterId = 0;
  int Point = 0;
  int FriendshipLevel = 0;
  int64_t UpdateTime = 0;
  FIELDS(PlayerMemberRelationCharacter, CharacterId, TargetCharacterId, Point, FriendshipLevel, UpdateTime)
};

struct PlayerCharacterFriendshipRelation {  // a friendship as each of the two idols sees it
  PlayerMemberRelationCharacter CharacterRelationData, TargetCharacterRelationData;
  FIELDS(PlayerCharacterFriendshipRelation, CharacterRelationData, TargetCharacterRelationData)
};

struct PlayerMemberCharacter {
  int CharacterId = 0, TargetCharacterId = 0;
  int Point = 0;
  int FriendshipLevel = 0;
  int UnitMember = 0, TeamMember = 0;  // 1: both idols are in the same unit or team
  int64_t UpdateTime = 0;
  FIELDS(PlayerMemberCharacter, CharacterId, TargetCharacterId, Point, FriendshipLevel, UnitMember, TeamMember,
         UpdateTime)
};

struct PlayerRelationReward {
  int CharacterRelationRewardId = 0;
  int ReceiveFlag = 0;
  FIELDS(PlayerRelationReward, CharacterRelationRewardId, ReceiveFlag)
};

struct PlayerMemberFun {  // the player's favourite idol
  int CharacterId = 0;
  int Rank = 0;
  FIELDS(PlayerMemberFun, CharacterId, Rank)
};
}  // namespace Live::Api
