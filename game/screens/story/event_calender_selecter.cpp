#include "game/screens/story/event_calender_selecter.h"

#include "game/screens/story/event_sort_popup.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(EventCalenderSelecter)

void EventCalenderSelecter::Awake() { selectButton->Clicked.Add(this, &EventCalenderSelecter::OnSelectButton); }
std::vector<int> EventCalenderSelecter::CreateDataList() {
  std::vector<int> ids;
  for (const EventCalendarData& period : EventUtility::CreateEventCalendarData()) ids.push_back(period.eventCalendarId);
  return ids;
}
void EventCalenderSelecter::OnChangedData(const int& eventCalendarId) {
  calenderText->text.clear();
  for (const EventCalendarData& period : EventUtility::CreateEventCalendarData())
    if (period.eventCalendarId == eventCalendarId)
      calenderText->text = period.ToString(EventCalendarData::TextType::Full);
}
void EventCalenderSelecter::OnSelectButton() {
  VX::VX_UI_PopupManager::CreateOncePopup<EventSortPopup>("dialogs/event-sort")
      ->Open(currentData(), [self = Ref<EventCalenderSelecter>(this)](int id) {
        if (self) self->Pick(id);
      });
}
}  // namespace Live
