// The dialogs of the chart of friendships.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/app/flow/widgets/team_selecter.h"
#include "game/screens/member/friendship/friendship_chart.h"
#include "game/screens/member/friendship/friendship_scene_utility.h"
#include "game/ui/lists/scroll_view.h"

namespace Live {
// Asks for the idol in the middle. A dot marks idols who never were there.
class MemberSelectPopup : public Dialog {
  FIELDS_OF(MemberSelectPopup, Dialog, choice_)

 public:
  using Dialog::Open;
  void Open(int mainCharacterId);
  int Selected() const { return selected_; }

 private:
  Ref<Toggle> choice_;  // the model of all
  int selected_ = 0;
};

// Asks for the group on the chart. When it has closed, machines receive "SetGroupName".
class MemberChangeFriendshipPopup : public MemberTeamFilterPopup {
  FIELDS_OF(MemberChangeFriendshipPopup, MemberTeamFilterPopup)

 public:
  void Open();
};

class FriendshipRewardCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(FriendshipRewardCell, VX_ScrollViewCellBase, picture_, condition_, title_, given_, locked_)

 public:
  void Show(const FriendshipReward& reward);

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> condition_, title_;
  Ref<GameObject> given_, locked_;
};
class FriendshipRewardList : public VX::VX_ScrollViewBase<FriendshipRewardCell, FriendshipReward> {
  FIELDS_OF(FriendshipRewardList, VX_ScrollViewBase)

 protected:
  void SetTheContents(FriendshipRewardCell& cell, int, const FriendshipReward& reward) override { cell.Show(reward); }
};

// The relationship of two idols, and the player's reward for it. The server has told it just before.
class FriendshipOfTwoRewardPopup : public Dialog {
  FIELDS_OF(FriendshipOfTwoRewardPopup, Dialog, class_, step_, members_, names_, levels_, bars_, rewards_)

 public:
  using Dialog::Open;
  void Open(const Api::PlayerMemberRelationCharacter& one, const Api::PlayerMemberRelationCharacter& other);

 private:
  Ref<Text> class_, step_;
  std::vector<Ref<FriendshipIcon>> members_;
  std::vector<Ref<Text>> names_, levels_;  // the two idols, and their level
  std::vector<Ref<Plate>> bars_;           // each grows out of the middle
  Ref<FriendshipRewardList> rewards_;
};
}  // namespace Live
