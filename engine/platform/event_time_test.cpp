#include "engine/platform/event_time.h"

#include <gtest/gtest.h>

#include "engine/developer.h"
// The last ones, because X defines common words as macros.
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

namespace {
TEST(EventTimes, AreThoseOfXUnlessItsClockIsAnother) {
  const auto told = [](int type, double ago) {
    SDL_SysWMmsg message{.subsystem = SDL_SYSWM_X11};
    message.msg.x11.event.xkey = {.type = type, .time = uint32_t(int64_t((engine::SteadyTime() - ago) * 1000))};
    SDL_Event event{.type = SDL_SYSWMEVENT};
    event.syswm.msg = &message;
    return engine::TimeToldBy(event);
  };
  for (const int type : {KeyPress, KeyRelease, ButtonPress, ButtonRelease, MotionNotify})
    EXPECT_NEAR(told(type, 0.3).value_or(0), engine::SteadyTime() - 0.3, 0.02);
  EXPECT_FALSE(told(KeyPress, 5000)) << "a server elsewhere";
  EXPECT_FALSE(told(FocusOut, 0.3)) << "it has no time";
}
}  // namespace
