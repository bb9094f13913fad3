#include "engine/platform/event_time.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include <algorithm>
#include <cmath>

#include "engine/developer.h"

namespace engine {
std::optional<double> TimeToldBy(const SDL_Event& event) {
  const SDL_SysWMmsg& message = *event.syswm.msg;
  if (message.subsystem != SDL_SYSWM_X11) return {};
  const XEvent& its = message.msg.x11.event;
  if (its.type < KeyPress || its.type > MotionNotify) return {};
  // A server on this machine counts milliseconds of the steady clock, in 32 bits. One elsewhere has a clock of its own.
  const double now = SteadyTime(), milliseconds = std::floor(now * 1000);
  const uint32_t age = uint32_t(uint64_t(milliseconds)) - uint32_t(its.xkey.time);  // all have it in the same place
  if (age > 1000) return {};
  return std::min(now, (milliseconds - age + 0.5) / 1000);
}
}  // namespace engine
