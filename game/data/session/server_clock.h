// The server's time: the last one received plus the time that has passed since on a steady clock. It is constant within
// a frame.
//
//   if (DateTimeExtension::IsTimeInRange(ServerClock::CurrentTimeNum(), event.StartTime, event.EndTime)) Show(event);
#pragma once

#include <string_view>

#include "engine/date.h"

namespace Live {
struct ServerClock {
  static constexpr int CurrentTimeSpan = 8 * 3600;  // seconds east of Greenwich
  static engine::Date CurrentTime();
  static int64_t CurrentTimeNum() { return CurrentTime().seconds; }
  static void SetLatestServerTime(int64_t value);
  static void SetLatestServerTime(std::string_view value);  // throws when the text is not a number
};
}  // namespace Live
