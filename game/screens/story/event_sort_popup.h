// Chooses a period of the event calendar, to which a list of events is then limited.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/player/events/event_data.h"

namespace Live {
class EventSortPopup : public LIVE_PopupBase {
  FIELDS_OF(EventSortPopup, LIVE_PopupBase, term_, decide_)

 public:
  using LIVE_PopupBase::Open;
  // `selected` receives the eventCalendarId; 0 means all periods. Closing the popup otherwise calls nothing.
  void Open(int eventCalendarId, std::function<void(int)> selected);

 protected:
  void OnAwake() override;

 private:
  Ref<Toggle> term_;                // the model of all
  std::vector<Ref<Toggle>> terms_;  // in the order of the calendar
  Ref<Button> decide_;
  int selected_ = 0;
  std::function<void(int)> decided_;
};
}  // namespace Live
