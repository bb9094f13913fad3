// When the window system has noticed an event. SDL itself gives events of X the time at which it was asked for them,
// and while a picture is being drawn, nobody asks.
#pragma once

#include <optional>

union SDL_Event;

namespace engine {
// Of an SDL_SYSWMEVENT: the event of X, which comes before those that SDL makes of it. On the steady clock; none if it
// tells no time.
std::optional<double> TimeToldBy(const SDL_Event& event);
}  // namespace engine
