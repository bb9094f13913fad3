#include "game/data/session/server_clock.h"

#include <utility>

#include "engine/device.h"
#include "engine/frame.h"
#include "engine/log.h"
#include "game/data/session/session.h"
#include "game/framework/utility/string_utility.h"
#include "game/framework/utility/time_utility.h"

namespace Live {
using namespace engine;
using namespace HXBase::Utility;

namespace {
struct Clock {
  Clock() { Set(TimeUtility::GetUnixTime()); }  // the device's time, until the server tells its own
  void Set(int64_t time) {
    latest = time - Device::SecondsAsleep();
    receivedAt = Now.real;
  }
  int64_t Time() const { return latest + Device::SecondsAsleep() + int64_t(Now.real - receivedAt); }

  int64_t latest;  // without the seconds that the machine has slept
  double receivedAt;
  Date current;
  int64_t currentFrame = -1;
  int64_t hour = 0;
};
}  // namespace

Date ServerClock::CurrentTime() {
  Clock& clock = Session<Clock>();
  if (std::exchange(clock.currentFrame, Now.frame) != Now.frame) clock.current = {clock.Time(), CurrentTimeSpan};
  return clock.current;
}
void ServerClock::CheckHour() {
  Clock& clock = Session<Clock>();
  // CurrentTime would keep the old time for this frame, which may bring the first answer.
  const int64_t hour = clock.Time() / 3600;
  if (std::exchange(clock.hour, hour) != hour) HourTurned();
}
void ServerClock::SetLatestServerTime(int64_t value) { Session<Clock>().Set(value); }
void ServerClock::SetLatestServerTime(std::string_view value) {
  const std::optional<int64_t> time = StringUtility::ParseLong(value);
  if (!time) Fail("Fatal Error. time parse failed.");
  SetLatestServerTime(*time);
}
}  // namespace Live
