// All rewards of the running event on two tabs: for points, where the list opens at the next one, and for places.
#pragma once

#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/screens/events/event_rewards.h"
#include "game/ui/counter.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class EventPointAchieveCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(EventPointAchieveCell, VX_ScrollViewCellBase, title, rewardDetail, eventPt, rewardImage, achieved,
            notAchieved, missing, current)

 public:
  Ref<Text> title, rewardDetail, eventPt;
  Ref<VX::VX_ImageCustom> rewardImage;
  Ref<GameObject> achieved, notAchieved;
  Ref<Text> missing;        // of the next reward
  Ref<GameObject> current;  // behind it
};
class EventPointAchieveScroll : public VX::VX_ScrollViewBase<EventPointAchieveCell, EventAchieveRewardData> {
  FIELDS_OF(EventPointAchieveScroll, VX_ScrollViewBase)

 public:
  void Show(int points, std::vector<EventAchieveRewardData> rewards);

 private:
  void SetTheContents(EventPointAchieveCell& cell, int index, const EventAchieveRewardData& reward) override;
  bool IsNext(const EventAchieveRewardData& reward) const {
    return next_.row && next_.row->PointRewardNo == reward.PointRewardNo;
  }
  int points_ = 0;
  EventRewardUtility::PointReward next_;  // can be one that the player has had before
};

struct EventRankRow {  // the head of a group of places, or one of its rewards
  int rankMax = 0, rankMin = 0;
  ItemDataSimple itemData = {};
  bool isHead = false;
};
class EventPointRankingCell : public VX::VX_VariableSizeScrollViewCell {
  FIELDS_OF(EventPointRankingCell, VX_VariableSizeScrollViewCell, head, reward, rankText, rewardImage, rewardDetail,
            rewardCount, rule)

 public:
  Ref<GameObject> head, reward;
  Ref<GameObject> rule;  // above a reward that follows another one
  Ref<Text> rankText;
  Ref<VX::VX_ImageCustom> rewardImage;
  Ref<Text> rewardDetail, rewardCount;
};
class EventPointRankingScroll : public VX::VX_VariableSizeScrollView<EventPointRankingCell, EventRankRow> {
  FIELDS_OF(EventPointRankingScroll, VX_VariableSizeScrollView)

 public:
  void Show(const std::vector<EventRankGroupRewardData>& groups);

 private:
  float GetPrototypeCellSize(EventPointRankingCell& cell, int, const EventRankRow& row) override {
    return (row.isHead ? cell.head : cell.reward)->size.y;
  }
  void SetTheContents(EventPointRankingCell& cell, int, float, const EventRankRow& row) override;
};

class EventRewardListScreen : public Component {
  FIELDS_OF(EventRewardListScreen, Component, byPoints_, byRank_, points_, juice_, rank_, empty_)

 public:
  void Start() override;

 private:
  Ref<EventPointAchieveScroll> byPoints_;
  Ref<EventPointRankingScroll> byRank_;
  Ref<Ui::Counter> points_;
  Ref<GameObject> juice_;  // rises in the bottle, a fifth of all points for each of its layers
  Ref<Text> rank_;
  Ref<GameObject> empty_;
};
}  // namespace Live
