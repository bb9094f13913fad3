#include "game/screens/events/event_sort_popup.h"

#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(EventSortPopup)

void EventSortPopup::OnAwake() {
  decide_->Clicked.Add(this, [this] {
    if (CurrentState() != PopupState::Active) return;
    if (decided_) decided_(selected_);
    SoundUtility::PlaySe(SEConst::Decision);
    Close();
  });
}
void EventSortPopup::Open(int eventCalendarId, std::function<void(int)> selected) {
  decided_ = std::move(selected);
  selected_ = eventCalendarId;
  const std::vector<EventCalendarData> periods = EventUtility::CreateEventCalendarData();
  for (size_t i = 0; i < terms_.size(); ++i) {
    terms_[i]->Object()->SetActive(i < periods.size());
    if (i >= periods.size()) continue;
    const EventCalendarData& period = periods[i];
    terms_[i]->Object()->GetBelow<Text>()->text = period.ToString(EventCalendarData::TextType::Full);
    terms_[i]->Changed.Remove(this);
    terms_[i]->SetOn(period.eventCalendarId == eventCalendarId);
    terms_[i]->Changed.Add(this, [this, id = period.eventCalendarId](bool isOn) {
      if (isOn) selected_ = id;
    });
  }
  Open();
}
}  // namespace Live
