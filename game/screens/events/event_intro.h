// The pages that explain an event. They open by themselves until the player has read them, and its second
// half has more of them.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/data/player/events/event_data.h"
#include "game/ui/lists/slide_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
struct EventIntroData {
  std::vector<const MasterMarathonRule*> pages;
  int firstIndex = 0;  // the page that opens; -1: those that are new in the second half are missing
};
EventIntroData FindEventIntroData(const EventData& event, EventRuleState read);

class EventIntroPage : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(EventIntroPage, VX_SlideViewContentsBase, picture, text)

 public:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Text> text;
};
class EventIntroPages : public VX::VX_SlideViewDataLayout<EventIntroPage, const MasterMarathonRule*> {
  FIELDS_OF(EventIntroPages, VX_SlideViewDataLayout)

  void SetUpContents(EventIntroPage& page, const MasterMarathonRule* const& rule) override;
};

class EventIntro : public Component {
  FIELDS_OF(EventIntro, Component, pages_, dots_)

 public:
  // Those who have read all of them see nothing.
  static void Open(const EventData& event);

 private:
  void Show(EventIntroData data);

  Ref<EventIntroPages> pages_;
  Ref<GameObject> dots_;
};
}  // namespace Live
