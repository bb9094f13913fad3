#include "game/screens/member/friendship/friendship_scene_utility.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/api/records/member.h"
#include "game/data/master/queries/characters.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/saved_player.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"

namespace Live {
using Api::PlayerMemberCharacter;

Task FriendshipSceneUtility::CallAPIMemberList(int selectMainCharacterId, std::function<void()> finished) {
  bool isThere = false;
  co_await ApiCallManager::Instance()->MemberList(
      SavedPlayer::PlayerId(), selectMainCharacterId, [&](const auto&) { isThere = true; }, [](const std::string&) {});
  if (!isThere) co_return;
  mainCharacterId = selectCharacterId = selectMainCharacterId;
  LocalDataManager::Instance()->FlagSaveManager().FlagOn(FlagKey, {mainCharacterId});
  SetMemberCharacterList();
  if (finished) finished();
}
Task FriendshipSceneUtility::CallAPIMemberCharacter(int targetCharacterId, std::function<void()> finished) {
  bool isThere = false;
  co_await ApiCallManager::Instance()->MemberCharacter(
      SavedPlayer::PlayerId(), mainCharacterId, targetCharacterId, [&](const auto&) { isThere = true; },
      [](const std::string&) {});
  if (isThere && finished) finished();
}

void FriendshipSceneUtility::SetMemberCharacterList() {
  std::vector<PlayerMemberCharacter> all;  // in the order of lists
  std::vector<PlayerMemberCharacter> best = Player().MemberList;
  best.resize(std::min<size_t>(best.size(), 5));
  const auto place = [](const PlayerMemberCharacter& member) {
    const MasterCharacter* const her = MasterCharacterUtility::FetchMasterCharacter(member.TargetCharacterId);
    return her ? her->CharacterSortNum : 0;
  };
  std::ranges::copy_if(Player().MemberList, std::back_inserter(all), place);
  std::ranges::stable_sort(all, {}, place);
  std::ranges::stable_sort(best, {}, place);
  const auto select = [&](auto belongs) {
    std::vector<PlayerMemberCharacter> some;
    std::ranges::copy_if(all, std::back_inserter(some), belongs);
    return some;
  };
  groups = {{TextOf("WRD70050076"), select([](const auto& member) { return member.UnitMember == 1; })},
            {TextOf("WRD70050062"), best}};
  for (const MasterTeam* const team : MasterTeamUtility::CreateMasterTeamList())
    if (team->TeamId)
      groups.push_back({team->TeamNameFull(), select([&](const auto& member) {
                          return MasterCharacterUtility::FetchMasterCharacter(member.TargetCharacterId)->TeamId ==
                                 team->TeamId;
                        })});
  selectFilterType = Clamp(selectFilterType, 0, int(groups.size()) - 1);
}
void FriendshipSceneUtility::StepFilter(int by) {
  const int count = int(groups.size());
  if (count) selectFilterType = (selectFilterType + by + count) % count;
}
const PlayerMemberCharacter* FriendshipSceneUtility::bestFriendCharacter() const {
  const auto& members = Player().MemberList;
  return members.empty() ? nullptr : &members.front();
}

const std::vector<FriendshipReward>& FriendshipSceneUtility::SetRewardList(int characterId, int targetCharacterId) {
  using Row = MasterFriendshipReward;
  const auto& known = Player().RelationReward;
  rewardList.clear();
  for (const auto& [from, to] : {std::pair(characterId, targetCharacterId), {targetCharacterId, characterId}})
    for (const Row* row : MasterDataDatabase::FetchAll<&Row::CharacterId, &Row::TargetCharacterId>(from, to))
      rewardList.push_back({row, std::ranges::any_of(known, [&](const Api::PlayerRelationReward& reward) {
                              return reward.CharacterRelationRewardId == row->FriendshipRewardId && reward.ReceiveFlag;
                            })});
  return rewardList;
}
}  // namespace Live
