// The idols that the player has, what they wear, and how they like each other.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerCharacter {
  int CharacterId = 0;
  int WearCostumeId = 0;  // below 0: as before
  std::vector<int> CostumeIdList;
  FIELDS(PlayerCharacter, CharacterId, WearCostumeId, CostumeIdList)
};
struct PlayerCharacterCostumeWear {
  int CharacterId = 0;
  int WearCostumeId = 0;  // below 0: as before
  FIELDS(PlayerCharacterCostumeWear, CharacterId, WearCostumeId)
};

// What one feels for another. The other way round has points and a level of its own.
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

struct PlayerMemberFun {  // the player's favourite
  int CharacterId = 0;
  int Rank = 0;
  FIELDS(PlayerMemberFun, CharacterId, Rank)
};
}  // namespace Live::Api
