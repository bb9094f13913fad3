// The stories of all events. The five lines run from the chosen event's banner around its stories.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/app/flow/widgets/count_badge.h"
#include "game/data/session/screen_data.h"
#include "game/screens/story/event_calender_selecter.h"
#include "game/screens/story/event_story_utility.h"
#include "game/screens/story/story_card.h"
#include "game/ui/effects/band.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class EventSelectScrollCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(EventSelectScrollCell, VX_ScrollViewCellBase, banner, shade, sheets, title, unread)

 public:
  Ref<VX::VX_ImageCustom> banner;
  Ref<GameObject> shade, sheets;  // of the events that are not chosen, and of the chosen one
  Ref<Text> title;                // of the first story, as festivals have one name
  Ref<CountBadge> unread;
};
class EventSelectScrollView : public VX::VX_ScrollViewBase<EventSelectScrollCell, EventData> {
  FIELDS_OF(EventSelectScrollView, VX_ScrollViewBase)

 protected:
  void SetTheContents(EventSelectScrollCell& cell, int index, const EventData& event) override;
};

class EventStorySelect : public Component, public IUIRefresh, public VX::IOnActiveBegin, public VX::IOnActivated {
  FIELDS_OF(EventStorySelect, Component, eventSelectScroll_, eventStoryListScroll_, eventCalenderSelecter_, released_,
            all_, keys_, keyImage_, noEventText_, noStoryText_, band_)

 public:
  void Awake() override;
  Task OnActiveBegin() override;
  void OnActivated() override;
  void LateUpdate() override;

  void Refresh() override;  // keeps the chosen event and the period
  void UpdateEventList(int eventCalendarId);
  void UpdateStoryList(int eventId);
  static CommonStoryDataList StoriesOf(int eventId);
  // The newest first. Stories that an event shares with a newer one stand only there.
  static std::vector<EventData> WithStories(std::vector<EventData> events);

 private:
  Task FollowEvent();
  void OnChosen(const CommonStoryData& story);

  Ref<EventSelectScrollView> eventSelectScroll_;
  Ref<StoryRowList> eventStoryListScroll_;
  Ref<EventCalenderSelecter> eventCalenderSelecter_;
  Ref<Text> released_, all_;
  Ref<Text> keys_;
  Ref<VX::VX_ImageCustom> keyImage_;
  Ref<GameObject> noEventText_, noStoryText_;
  Ref<Ui::Band> band_;

  float bandY_ = 0, bandWay_ = 0;  // where it begins, and how far it still has to slide
  Tween sliding_;
  TaskHandle asking_;
};
}  // namespace Live
