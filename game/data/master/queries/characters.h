// Queries for idols, notes, teams, costumes and friendships. Idols are hidden until their start time.
#pragma once

#include <span>

#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/friendships.h"

namespace Live {
namespace MasterCharacterUtility {
inline constexpr MasterRow<&MasterCharacter::CharacterId> FetchMasterCharacter{
    "MasterCharacter is not found by character id (id:{0})"};
std::vector<const MasterCharacter*> FetchDisplayableAll(int64_t now);  // in the order of lists
}  // namespace MasterCharacterUtility

// The speakers of notifications. Row 0 is the game itself and always exists.
namespace MasterCharacterMessageUtility {
const MasterCharacterMessage* FetchOne(int characterMessageId);
// The game itself, then the player's idols in the given order.
std::vector<const MasterCharacterMessage*> FetchDisplayableAll(int64_t now, std::span<const int> characterIds);
}  // namespace MasterCharacterMessageUtility

namespace MasterMemberNoteUtility {
inline constexpr MasterRow<&MasterMemberNote::MemberNoteId> FetchOne{"MasterMemberNote is not found.(id:{0})"};
std::vector<const MasterMemberNote*> FetchDisplayableAll(int64_t now);
}  // namespace MasterMemberNoteUtility

namespace MasterTeamUtility {
inline constexpr MasterRow<&MasterTeam::TeamId> FetchOneByTeamId{"MasterTeam is not found by teamId (id:{0})"};
std::vector<const MasterTeam*> CreateMasterTeamList();  // begins with the entry "all", whose id is 0
}  // namespace MasterTeamUtility

namespace MasterCostumeUtility {
inline constexpr MasterRow<&MasterCostume::CostumeId> FetchMasterCostume{
    "master costume is not found by costume id (id:{0})"};
}  // namespace MasterCostumeUtility

namespace MasterFriendshipDefaultUtility {
inline constexpr MasterRow<&MasterFriendshipDefault::CharacterId, &MasterFriendshipDefault::TargetCharacterId>
    FetchMasterFriendshipDefault{"master friendship default is not found (character:{0}, target:{1})"};
}  // namespace MasterFriendshipDefaultUtility

namespace MasterFriendshipLevelUtility {
inline constexpr MasterRow<&MasterFriendshipLevel::FriendshipLevel> FetchMasterFriendshipLevel{
    "master friendship level is not found by level(id:{0})"};
inline constexpr MasterRow<&MasterFriendshipLevel::TotalPoint> FetchMasterFriendshipLevelByTotalPoint{
    "master friendship level is not found by total point(id:{0})"};  // with exactly these points
}  // namespace MasterFriendshipLevelUtility

namespace MasterFriendshipRewardUtility {
inline constexpr MasterRow<&MasterFriendshipReward::FriendshipRewardId> FetchOne{
    "MasterFriendshipReward is not found.(id:{0})"};
}  // namespace MasterFriendshipRewardUtility
}  // namespace Live
