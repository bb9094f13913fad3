// The popups of the result: a new rank, reached targets, friendship rewards, and the guest.
#pragma once

#include "engine/text.h"
#include "game/api/records/data/kinds.h"
#include "game/api/records/friend.h"
#include "game/api/records/live_play.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/config/item_data_simple.h"
#include "game/data/master/queries/songs.h"
#include "game/data/player/play_targets.h"
#include "game/ui/digits.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
using namespace engine;

class ResultRankUpPopup : public LIVE_PopupBase {
  FIELDS_OF(ResultRankUpPopup, LIVE_PopupBase, beforeRank_, beforeStamina_, beforeFriends_, afterRank_, afterStamina_,
            afterFriends_, changeColor, okButton_)

 public:
  Color changeColor = kWhite;  // of the stories and cards that have grown
  void SetData(int beforeRank, int afterRank);

 protected:
  void OnAwake() override;

 private:
  Ref<Ui::Digits> beforeRank_, beforeStamina_, beforeFriends_, afterRank_, afterStamina_, afterFriends_;
  Ref<Button> okButton_;
};

// The profile of the guest, to whom the player can send a friend request.
class ResultGuestPopup : public LIVE_PopupBase {
  FIELDS_OF(ResultGuestPopup, LIVE_PopupBase, picture_, portrait_, title_, name_, level_, lastLogin_, cardLevel_,
            cardParam_, okButton_, cancelButton_)

 public:
  std::function<void(ExecResult)> CallbackFriendRequestAct;  // not called if the request has failed
  void SetData(const Api::PlayerGuest& guest);

 protected:
  void OnAwake() override;

 private:
  void Request();
  Ref<VX::VX_ImageCustom> picture_, portrait_, title_;
  Ref<Text> name_, level_, lastLogin_, cardLevel_, cardParam_;
  Ref<Button> okButton_, cancelButton_;
  std::string guestKey_;
  TaskHandle request_;
};

// A target that the live has reached for the first time, or a friendship reward, which has two portraits in place of
// the rank.
struct ResultReward {
  LivePlayTargetCategory category = LivePlayTargetCategory::NONE;
  LivePlayTargetRank rank = LivePlayTargetRank::NONE;
  int idols[2] = {};
  std::string condition;
  ItemDataSimple item;

  // The ranks between those that the player had and has, scores first.
  static std::vector<ResultReward> Targets(int livePlayId, const Api::PlayerLiveTargetReward& reached);
  static std::vector<ResultReward> Friendships(const std::vector<int>& rewardIds);
};

class ResultRewardCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(ResultRewardCell, VX_ScrollViewCellBase, line_, medal_, letter_, faces_, category_, condition_, picture_,
            reward_)

 public:
  void SetUp(int index, const ResultReward& reward);

 private:
  Ref<Plate> line_, medal_;
  std::vector<Ref<Image>> faces_;
  Ref<Text> letter_, category_, condition_, reward_;
  Ref<VX::VX_ImageCustom> picture_;
};
class ResultRewardScroll : public VX::VX_ScrollViewBase<ResultRewardCell, ResultReward> {
  FIELDS_OF(ResultRewardScroll, VX_ScrollViewBase)

  void SetTheContents(ResultRewardCell& cell, int index, const ResultReward& data) override { cell.SetUp(index, data); }
};

// A list of rewards. The window is as high as it needs to be.
class ResultRewardPopup : public LIVE_PopupBase {
  FIELDS_OF(ResultRewardPopup, LIVE_PopupBase, rewards_)

 protected:
  void Show(std::vector<ResultReward> rewards);

 private:
  Ref<ResultRewardScroll> rewards_;
};
class ResultAchievePlayTargetPopup : public ResultRewardPopup {
  FIELDS_OF(ResultAchievePlayTargetPopup, ResultRewardPopup)

 public:
  static bool IsNeedToOpen(const Api::PlayerLiveTargetReward& reached);
  void Open(int livePlayId, const Api::PlayerLiveTargetReward& reached) {
    Show(ResultReward::Targets(livePlayId, reached));
  }
};
class ResultAchieveFriendshipPopup : public ResultRewardPopup {
  FIELDS_OF(ResultAchieveFriendshipPopup, ResultRewardPopup)

 public:
  void Open(const std::vector<int>& rewardIds) { Show(ResultReward::Friendships(rewardIds)); }
};
}  // namespace Live::InGame
