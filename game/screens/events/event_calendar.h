// All events that there have been, year by year: notes on five lines. A tap on a quarter shows its event. The present
// one can be visited, and the stories of all others can be read.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/data/player/events/event_data.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// Three months.
class EventPeriod : public Component {
  FIELDS_OF(EventPeriod, Component, months_, note_, card_, banner_)

 public:
  Event<> Chosen;
  void Awake() override;
  void Show(const EventCalendarData& period, const std::vector<EventData>& events);
  const EventData& Latest() const { return latest_; }  // its EventId is 0 when there was none
  int CalendarId() const { return calendarId_; }
  void Choose();

 private:
  Ref<Text> months_;
  Ref<GameObject> note_;  // the model of the notes, which stand for the events
  Ref<GameObject> card_;  // behind a chosen period
  Ref<VX::VX_ImageCustom> banner_;
  EventData latest_;
  int calendarId_ = 0;
};

class EventYear : public Component {
  FIELDS_OF(EventYear, Component, year, periods)

 public:
  Ref<Ui::Digits> year;
  std::vector<Ref<EventPeriod>> periods;
};

class EventCalendar : public Component {
  FIELDS_OF(EventCalendar, Component, year_, years_, empty_, all_, visit_)

 public:
  void Start() override;

 private:
  void Choose(const Ref<EventPeriod>& period);
  bool IsCurrent() const;  // the event of the chosen period can be visited
  void Visit();

  Ref<EventYear> year_;  // the model of all rows
  Ref<GameObject> years_, empty_;
  Ref<Toggle> all_;
  Ref<Button> visit_;
  Ref<EventPeriod> chosen_;  // none: all periods
};
}  // namespace Live
