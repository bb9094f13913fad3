// The calendar of all events so far. Each year has a row of five lines with four periods of three months, and a note
// for each event. A tap on a period shows its latest event: the current one can be visited, and the stories of the
// others can be read.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/data/player/events/event_data.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// The three months of a row that are chosen together.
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
  Ref<GameObject> note_;  // is copied for the note of each event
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
  FIELDS_OF(EventCalendar, Component, year_, years_, parade_, empty_, all_, visit_)

 public:
  void Start() override;

 private:
  void Refresh();
  void Choose(const Ref<EventPeriod>& period);
  bool IsCurrent() const;  // the event of the chosen period can be visited
  void Visit();

  Ref<EventYear> year_;  // is copied for the row of each year
  Ref<GameObject> years_, empty_;
  Ref<GameObject> parade_;  // walks below a short list
  Ref<Toggle> all_;
  Ref<Button> visit_;
  Ref<EventPeriod> chosen_;  // none: all periods
  std::vector<Ref<EventYear>> rows_;
  int shown_ = -1;  // how many events
};
}  // namespace Live
