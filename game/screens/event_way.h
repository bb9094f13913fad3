// The way to an event's own screen, from banners, songs and menus.
#pragma once

#include <functional>

namespace Live::EventUtility {
// Where the way leads depends on how far the event is; one that is over only has a popup that says so, and leads home.
// `end` runs when that is decided, also when the server refuses to tell more.
void ChangeSceneToEventTop(int eventId, std::function<void()> end = nullptr);
}  // namespace Live::EventUtility
