// Actions of state machines for the chart of friendships and its dialogs.
#include <charconv>

#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/member.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/common.h"
#include "game/data/master/tables/stories.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/data/settings/local_data_manager.h"
#include "game/screens/idols.h"
#include "game/screens/member/friendship/friendship_screen.h"
#include "game/screens/switch_objects.h"
#include "game/ui/core_logic.h"

namespace Live {
using Idols::NameOf;

static FriendshipSceneUtility& Shared() { return *FriendshipSceneUtility::Instance(); }
static void Announce(Id event) {  // the machines finish in their own time
  GameManager::Instance()->StartTask(VX::CoreLogic::BroadcastEventFinishWait(event, "Finish"));
}
template <class List> static const auto* RowAt(const List& list, int index) {
  return index >= 0 && index < int(list.size()) ? &list[size_t(index)] : nullptr;
}

// ---- from the server

STAYING_ACTION(LIVE_MemberFriendshipSceneLoad, Out<int> Id) {
  const int shown = Session<ShownIdol>().id;
  Id = shown;
  StartTask(Shared().CallAPIMemberList(shown, [this] { Finish(); }));
}
STAYING_ACTION(LIVE_MemberFriendshipSceneCallApiMemberCharactor, int Id) {
  StartTask(Shared().CallAPIMemberCharacter(Id, [this] { Finish(); }));
}
STAYING_ACTION(CallApiMemberFriendshipAction) {
  StartTask(ApiCallManager::Instance()->MemberFriendship(Shared().mainCharacterId, [this](const auto&) { Finish(); }));
}
STAYING_ACTION(DownloadCharactorIconAction) {
  StartTask([](Ref<Thing> owner, std::function<void(bool)> end) -> Task {
    for (const int id : PlayerDataUtility::GetCharacterIdList())
      for (const auto type : {ImageUtility::ImageType::chr_sqm, ImageUtility::ImageType::chr_sql}) {
        Answer<std::string> path;
        ImageUtility::Download(type, {id, 1}, owner, path);
        co_await path;
      }
    end(true);
  }(this, FinishOr({})));
}
ACTION(CallMemberFriendshipAction) { Announce("LIVE/Friendship/SetupAllMemberFriendship"); }

// ---- the chart

ACTION(LIVE_MemberFriendshipSceneSetData) { Shared().SetMemberCharacterList(); }
ACTION(GeneratCharactorIconAction) {
  Shared().selectFilterType = 0;
  if (const auto screen = FriendshipScreen::Instance()) screen->ShowChart();
}
ACTION(SetMemberChangeAction, bool isLeft) {
  Shared().StepFilter(isLeft ? -1 : 1);
  if (const auto screen = FriendshipScreen::Instance()) screen->ShowChart();
  Announce("SetGroupName");
}
ACTION(SetGroupNameAction, const std::vector<Ref<GameObject>>& groupList) {
  SwitchArrayObject{groupList}.Switch(Shared().selectFilterType);
}

// ---- the idol in the middle

static void GetMain(int& characterId, std::string& characterName) {
  characterId = Shared().mainCharacterId;
  if (const std::string name = NameOf(characterId); !name.empty()) characterName = name;
}
ACTION(GetMainCharacterIdAction, int& characterId, std::string& characterName) { GetMain(characterId, characterName); }
ACTION(SetupAllMemberBordAction, int& characterId, std::string& characterName) { GetMain(characterId, characterName); }
ACTION(CheckSelectCharacterAction, int characterId, bool& isSelect) {
  isSelect = characterId == Shared().selectCharacterId;
}
ACTION(SelectMemberSelectPopupAction, int characterId) { Shared().selectCharacterId = characterId; }
ACTION(LIVE_MemberFriendshipSceneSetMainCharactorId, int Id, bool istap) {
  if (istap) Shared().selectCharacterId = Id;
}
ACTION(LIVE_MemberFriendshipSceneSetMemberScrollViewCell, int& dataCount) {
  dataCount = int(PlayerDataUtility::GetCharacterIdList().size());
}
ACTION(SetFriendshipMemberSelectPopupAction, int index, int& characterId, bool& isSelect, bool& isNew) {
  const std::vector<int> all = PlayerDataUtility::GetCharacterIdList();
  const int* const id = RowAt(all, index);
  if (!id) return;
  auto& flags = LocalDataManager::Instance()->FlagSaveManager();
  characterId = *id;
  isSelect = characterId == Shared().mainCharacterId;
  if (isSelect) {
    Shared().selectCharacterId = characterId;
    flags.FlagOn(FriendshipSceneUtility::FlagKey, {characterId});
  }
  isNew = !flags.IsFlag(FriendshipSceneUtility::FlagKey, {characterId});
}

// ---- two idols

ACTION(LIVE_MemberFriendshipSceneGetRelationshipParam, std::string& mainCharaName, std::string& targetCharaName,
       std::string& mainCharaFriendshipPoint, std::string& targetCharaFriendshipPoint, int& mainCharacterId,
       int& targetCharacterId) {
  const auto& [one, other] = std::pair(Player().MemberRelation, Player().TargetMemberRelation);
  mainCharacterId = one.CharacterId;
  mainCharaName = NameOf(one.CharacterId);
  mainCharaFriendshipPoint = std::to_string(one.FriendshipLevel);
  targetCharacterId = other.CharacterId;
  targetCharaName = NameOf(other.CharacterId);
  targetCharaFriendshipPoint = std::to_string(other.FriendshipLevel);
}
ACTION(LIVE_MemberFriendshipSceneSetBestFriendPop, std::string& mainCharacterName, std::string& bestFriendName,
       std::string& FriendshipPoint, int& mainCharacterId, int& bestFriendId) {
  GetMain(mainCharacterId, mainCharacterName);
  const Api::PlayerMemberCharacter* const best = Shared().bestFriendCharacter();
  if (!best) return;
  bestFriendId = best->TargetCharacterId;
  bestFriendName = NameOf(bestFriendId);
  FriendshipPoint = std::to_string(best->FriendshipLevel);
}
ACTION(GetFriendshipLavelAction, const std::string& friendshipLevel, int currentCharacterId, int targetCharacterId,
       std::string& friendshipLabel, Ref<GameObject> Lv1, Ref<GameObject> Lv2, Ref<GameObject> Lv3, Ref<GameObject> Lv4,
       Ref<GameObject> Lv5, Ref<GameObject> Lv6) {
  int level = 0;
  std::from_chars(friendshipLevel.data(), friendshipLevel.data() + friendshipLevel.size(), level);
  const FriendshipClass now = FriendshipClass::Of(currentCharacterId, targetCharacterId, level);
  friendshipLabel = now.name;
  int step = 0;
  for (const Ref<GameObject>& badge : {Lv1, Lv2, Lv3, Lv4, Lv5, Lv6})
    if (++step; badge) badge->SetActive(step == now.step);
}

// ---- rewards

ACTION(GetRewardScrollViewCountAction, int mainCharacterId, int targetCharacterId, int& dataCount,
       bool& isNotExistData) {
  dataCount = int(Shared().SetRewardList(mainCharacterId, targetCharacterId).size());
  if (!dataCount) isNotExistData = true;
}
ACTION(SetRewardScrollViewCountAction, int index, int& rewardId, int& rewardType, std::string& title,
       std::string& conditionSentence, bool& isClear, bool& isStory) {
  const FriendshipReward* const reward = RowAt(Shared().rewardList, index);
  if (!reward) return;
  const MasterFriendshipReward& row = *reward->reward;
  rewardId = row.RewardId;
  rewardType = row.RewardType;
  title = ItemUtility::ToMatchedItemText({ItemType(row.RewardType), row.RewardId, row.RewardCount});
  conditionSentence = row.ClearConditionsText();
  isClear = reward->isClear;
  isStory = ItemType(rewardType) == ItemType::Story;
  if (!isStory) return;
  const auto* const story = MasterDataDatabase::FetchOne<&MasterCharacterStory::CharacterStoryId>(row.RewardId);
  title = story ? story->Title() : "";
  if (story) rewardId = story->CharacterId1;
}

// ---- the list of all pairs

ACTION(GetAllMemberFriendshipAction, int& count) { count = int(Player().PlayerMemberRelationCharacter.size()); }
ACTION(SetAllMemberFriendshipScrollViewAction, int index, int& selectCharacterId, int& otherCharacterId,
       std::string& selectCharacterName, std::string& otherCharacterName, std::string& selectCharacterLevel,
       std::string& otherCharacterLevel, bool& isSelectCharacterLevelMax, bool& isOtherCharacterLevelMax,
       float& selectCharacterBarPos, float& otherCharacterBarPos) {
  const Api::PlayerCharacterFriendshipRelation* const pair = RowAt(Player().PlayerMemberRelationCharacter, index);
  if (!pair) return;
  constexpr float width = 506;  // of a full bar
  const int most = std::max(MasterCommonUtility::GetMaxFriendshipLevel(), 1);
  const int level = pair->TargetCharacterRelationData.FriendshipLevel;
  const int otherLevel = pair->CharacterRelationData.FriendshipLevel;
  GetMain(selectCharacterId, selectCharacterName);
  otherCharacterId = pair->CharacterRelationData.TargetCharacterId;
  otherCharacterName = NameOf(otherCharacterId);
  selectCharacterLevel = std::to_string(level);
  otherCharacterLevel = std::to_string(otherLevel);
  isSelectCharacterLevelMax = level >= most;
  isOtherCharacterLevelMax = otherLevel >= most;
  selectCharacterBarPos = -width * float(level) / float(most);
  otherCharacterBarPos = width * float(otherLevel) / float(most);
}
ACTION(SetFriendshipLevelBarpAction, Ref<GameObject> selectBar, Ref<GameObject> otherBar, float selectBarPos,
       float otherBarPos) {
  selectBar->localPosition = {selectBarPos, 0, 0};
  otherBar->localPosition = {otherBarPos, 0, 0};
}
}  // namespace Live
