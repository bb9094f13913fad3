// What the chart of friendships and its dialogs share: the idol in the middle, and lists of all others. They are made
// of the server's last answer.
#pragma once

#include "game/api/records/data/characters.h"
#include "game/app/flow/category_singleton.h"
#include "game/data/master/tables/friendships.h"

namespace Live {
struct FriendshipReward {
  const MasterFriendshipReward* reward = nullptr;
  bool isClear = false;
};

class FriendshipSceneUtility final : public CategorySingleton<FriendshipSceneUtility> {
 public:
  static constexpr const char* FlagKey = "FriendshipMemberSelect";  // marks idols who were in the middle

  struct Group {
    std::string name;
    std::vector<Api::PlayerMemberCharacter> members;
  };
  int mainCharacterId = 0;
  int selectCharacterId = 0;  // chosen in a dialog, and not yet in the middle
  int selectFilterType = 0;   // the group on the chart
  std::vector<Group> groups;  // the player's unit, the best friends, then a group for each team
  std::vector<FriendshipReward> rewardList;

  // If the server refuses, everything stays as it is, and nothing calls `finished`.
  Task CallAPIMemberList(int selectMainCharacterId, std::function<void()> finished);
  Task CallAPIMemberCharacter(int targetCharacterId, std::function<void()> finished);
  void SetMemberCharacterList();
  void StepFilter(int by);
  const Api::PlayerMemberCharacter* bestFriendCharacter() const;  // null: she knows nobody

  // The rewards for what these two are to each other, from both sides.
  const std::vector<FriendshipReward>& SetRewardList(int characterId, int targetCharacterId);

 protected:
  SceneMenuType sceneMenuType() const override { return SceneMenuType::Member; }
};
}  // namespace Live
