// The chart of friendships around one idol, and a list of all that she shares with somebody. FriendshipScene has the
// page.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/screens/member/friendship/friendship_popups.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class FriendshipPairCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(FriendshipPairCell, VX_ScrollViewCellBase, fields_, figures_, class_, names_, levels_, lines_, step_)

 public:
  void Show(const Api::PlayerCharacterFriendshipRelation& pair);

 private:
  std::vector<Ref<Widget>> fields_;  // of each of the two, in her color, and so on
  std::vector<Ref<VX::VX_ImageCustom>> figures_;
  Ref<Text> class_;
  std::vector<Ref<Text>> names_, levels_;
  std::vector<Ref<Stroke>> lines_;  // two halves for each step, which meet where the feelings are in balance
  Ref<Text> step_;
};
class FriendshipPairList : public VX::VX_ScrollViewBase<FriendshipPairCell, Api::PlayerCharacterFriendshipRelation> {
  FIELDS_OF(FriendshipPairList, VX_ScrollViewBase)

 protected:
  void SetTheContents(FriendshipPairCell& cell, int, const Api::PlayerCharacterFriendshipRelation& pair) override {
    cell.Show(pair);
  }
};

class FriendshipScreen : public InstantBehaviour<FriendshipScreen>, public VX::IOnActiveBegin {
  FIELDS_OF(FriendshipScreen, InstantBehaviour<FriendshipScreen>, chart_, chartPage_, group_, filterButton_, before_,
            after_, friend_, friendFace_, friendWords_, change_, all_, allPage_, pairs_, mainFace_, mainName_,
            changeHere_, title_)

 public:
  void Awake() override;
  Task OnActiveBegin() override;
  bool LeaveList();  // false: the chart is open
  void ShowChart();

 private:
  Task LoadMembers(int characterId);  // she comes into the middle when the server has answered
  Task LoadPairs();
  Task ShowPair(int characterId);
  void StepGroup(int by);
  void ChooseGroup();
  void ShowMain();
  void Choose();

  Ref<FriendshipChart> chart_;
  Ref<GameObject> chartPage_;
  Ref<Text> group_;
  Ref<Button> filterButton_, before_, after_;
  Ref<GameObject> friend_;  // names her closest friend
  Ref<VX::VX_ImageCustom> friendFace_;
  Ref<Text> friendWords_;
  Ref<Button> change_, all_;
  Ref<GameObject> allPage_;
  Ref<FriendshipPairList> pairs_;
  Ref<VX::VX_ImageCustom> mainFace_;
  Ref<Text> mainName_;
  Ref<Button> changeHere_;
  Ref<Text> title_;

  bool isAsking_ = false;
};
}  // namespace Live
