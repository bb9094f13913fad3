// The server's time: the last one received plus the time that has passed since on a steady clock. It is constant within
// a frame.
//
//   if (DateTimeExtension::IsTimeInRange(ServerClock::CurrentTimeNum(), event.StartTime, event.EndTime)) Show(event);
//   ServerClock::HourTurned.Add(this, &Calendar::Refresh);
//
// Nobody stores whether something is on. What the tables offer begins and ends at full hours, so an open page that
// shows it refreshes itself then.
#pragma once

#include <string_view>

#include "engine/date.h"
#include "engine/event.h"
#include "game/data/session/network_setting.h"

namespace Live {
struct ServerClock {
  static constexpr int CurrentTimeSpan = 8 * 3600;  // seconds east of Greenwich
  // Days have numbers, and begin at five o'clock.
  static constexpr int64_t DayOf(int64_t time) { return (time - StartOf(0)) / kDay; }
  static constexpr int64_t StartOf(int64_t day) {
    return day * kDay - CurrentTimeSpan + NetworkSetting::DateStraddleTimeShift;
  }
  static engine::Date CurrentTime();
  static int64_t CurrentTimeNum() { return CurrentTime().seconds; }
  static inline engine::Event<> HourTurned;  // also while the program was in the background, or the machine asleep
  static void SetLatestServerTime(int64_t value);
  static void SetLatestServerTime(std::string_view value);  // throws when the text is not a number

 protected:
  static void CheckHour();  // in each frame

 private:
  static constexpr int64_t kDay = 24 * 3600;
};
}  // namespace Live
