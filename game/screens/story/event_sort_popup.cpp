#include "game/screens/story/event_sort_popup.h"

namespace Live {
REGISTER(EventSortPopup)

void EventSortPopup::OnAwake() {
  decide_->Clicked.Add(this, [this] {
    if (CurrentState() != PopupState::Active) return;
    if (decided_) decided_(selected_);
    Close();
  });
}
void EventSortPopup::Open(int eventCalendarId, std::function<void(int)> selected) {
  decided_ = std::move(selected);
  selected_ = eventCalendarId;
  for (const Ref<Toggle>& old : std::exchange(terms_, {})) old->Object()->Destroy();
  for (const EventCalendarData& period : EventUtility::CreateEventCalendarData()) {
    const Ref<Toggle> term = terms_.emplace_back(Copy(term_, term_->Object()->Parent()));
    term->Object()->SetActive(true);
    term->Object()->GetBelow<Text>()->text = period.ToString(EventCalendarData::TextType::Full);
    term->SetOn(period.eventCalendarId == eventCalendarId);
    term->Changed.Add(this, [this, id = period.eventCalendarId](bool isOn) {
      if (isOn) selected_ = id;
    });
  }
  Open();
}
}  // namespace Live
