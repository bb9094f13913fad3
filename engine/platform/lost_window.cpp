#include "engine/platform/lost_window.h"

#include <X11/Xlib.h>
#include <dlfcn.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>

namespace engine {
static std::atomic<bool> isLost = false;
bool IsWindowLost() { return isLost; }

// By default, Xlib calls exit() on the thread that notices the error, and the program hangs while it waits for itself.
static int OnError(Display*, XErrorEvent* error) {
  if (error->error_code == BadWindow || error->error_code == BadDrawable) isLost = true;
  return 0;
}
// Xlib ends the program when this returns.
static int OnConnectionLost(Display*) {
  std::fputs("error: the window system has ended the connection\n", stderr);
  std::_Exit(3);
}

void WatchWindow() {
  // SDL loads the library itself. Without it there is no X server.
  void* const library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
  if (!library) return;
  const auto onError = reinterpret_cast<decltype(&XSetErrorHandler)>(dlsym(library, "XSetErrorHandler"));
  const auto onLost = reinterpret_cast<decltype(&XSetIOErrorHandler)>(dlsym(library, "XSetIOErrorHandler"));
  if (onError) onError(OnError);
  if (onLost) onLost(OnConnectionLost);
}
}  // namespace engine
