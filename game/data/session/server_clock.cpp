#include "game/data/session/server_clock.h"

#include <utility>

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
  int64_t latest = TimeUtility::GetUnixTime();  // the device's, until the server tells it
  double receivedAt = Now.real;
  Date current;
  int64_t currentFrame = -1;
};
}  // namespace

Date ServerClock::CurrentTime() {
  Clock& clock = Session<Clock>();
  if (std::exchange(clock.currentFrame, Now.frame) != Now.frame)
    clock.current = {clock.latest + int64_t(Now.real - clock.receivedAt), CurrentTimeSpan};
  return clock.current;
}
void ServerClock::SetLatestServerTime(int64_t value) {
  Clock& clock = Session<Clock>();
  clock.latest = value;
  clock.receivedAt = Now.real;
}
void ServerClock::SetLatestServerTime(std::string_view value) {
  const std::optional<int64_t> time = StringUtility::ParseLong(value);
  if (!time) Fail("Fatal Error. time parse failed.");
  SetLatestServerTime(*time);
}
}  // namespace Live
