#include "game/screens/events/event_calendar.h"

#include <algorithm>
#include <utility>

#include "game/app/flow/game_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/session/server_clock.h"
#include "game/screens/event_way.h"
#include "game/screens/story/event_story_select.h"

namespace Live {
REGISTER(EventPeriod)
REGISTER(EventYear)
REGISTER(EventCalendar)

void EventPeriod::Awake() {
  Object()->Get<Toggle>()->Changed.Add(this, [this](bool isOn) {
    if (isOn) Chosen();
  });
}
void EventPeriod::Choose() { Object()->Get<Toggle>()->SetOn(true); }

void EventPeriod::Show(const EventCalendarData& period, const std::vector<EventData>& events) {
  constexpr float lineHeights[] = {33, 11, -11, 22, 0};  // where the notes stand
  calendarId_ = period.eventCalendarId;
  months_->text = period.ToString(EventCalendarData::TextType::Short);
  const float width = Object()->Area().size.x;
  size_t count = 0;
  for (const EventData& event : events) {
    if (!period.IsTimeInRange(event.StartTime)) continue;
    latest_ = event;
    const Ref<GameObject> note = Copy(note_, Object());
    const float share = float(event.StartTime - period.startTime) / float(period.endTime - period.startTime);
    note->localPosition += vec3(share * (width - note->size.x), lineHeights[count++ % std::size(lineHeights)], 0);
    note->SetActive(true);
    ImageUtility::LoadAsset(note->GetBelow<VX::VX_ImageCustom>(), ImageUtility::ImageType::evt_item, {event.EventId});
  }
  Object()->Get<Toggle>()->isUsable = count > 0;
  if (count) ImageUtility::LoadAsset(banner_, ImageUtility::ImageType::evt_bnr, {latest_.EventId, 0});
}

void EventCalendar::Start() {
  all_->Changed.Add(this, [this](bool isOn) {
    if (isOn) Choose(nullptr);
  });
  visit_->Clicked.Add(this, &EventCalendar::Visit);
  ServerClock::HourTurned.Add(this, &EventCalendar::Refresh);
  Refresh();
}
// A new event makes the calendar anew. Until then the chosen period stays.
void EventCalendar::Refresh() {
  const std::vector<EventData> events = EventUtility::FetchReleasedEventList();
  if (std::exchange(shown_, int(events.size())) == int(events.size())) return Choose(chosen_);
  for (const Ref<EventYear>& row : std::exchange(rows_, {})) row->Object()->Destroy();
  const std::vector<EventCalendarData> calendar = EventUtility::CreateEventCalendarData();
  std::vector<Ref<EventPeriod>> all;
  for (size_t i = calendar.size(); i > 4; i -= 4) {  // the first entry means all years; the latest year stands above
    const Ref<EventYear> row = rows_.emplace_back(Copy(year_, years_));
    row->Object()->SetActive(true);
    row->year->value = calendar[i - 1].year;
    for (size_t quarter = 0; quarter < row->periods.size(); ++quarter) {
      const Ref<EventPeriod> period = row->periods[quarter];
      period->Show(calendar[i - 4 + quarter], events);
      period->Chosen.Add(this, [this, period] { Choose(period); });
      all.push_back(period);
    }
  }
  const float room = years_->Parent()->Area().size.y - parade_->Area().size.y;
  parade_->SetActive(float(all.size() / 4) * year_->Object()->Area().size.y <= room);
  empty_->SetActive(all.empty());
  all_->isUsable = visit_->isUsable = !all.empty();
  const auto latest = std::ranges::max_element(all, {}, [](const Ref<EventPeriod>& period) {
    return period->Latest().EventId ? period->Latest().StartTime : 0;
  });
  if (latest != all.end() && (*latest)->Latest().EventId) (*latest)->Choose();
}

bool EventCalendar::IsCurrent() const {
  const int current = EventUtility::FindCurrentEventData().EventId;
  return current && chosen_ && chosen_->Latest().EventId == current;
}
void EventCalendar::Choose(const Ref<EventPeriod>& period) {
  chosen_ = period;
  visit_->Object()->GetBelow<Text>(Search::All)->Say(IsCurrent() ? MessageId("WRD70080044") : MessageId("WRD70100009"));
}
void EventCalendar::Visit() {
  if (IsCurrent()) return EventUtility::ChangeSceneToEventTop(chosen_->Latest().EventId);
  LeadTo<EventStoryPeriod>(chosen_ ? chosen_->CalendarId() : 0);
  GameManager::Instance()->ChangeScene("EventStoryScene");
}
}  // namespace Live
