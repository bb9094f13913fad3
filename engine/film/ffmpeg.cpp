#include "engine/film/ffmpeg.h"

#include <dlfcn.h>

#include <mutex>

#include "engine/log.h"

namespace engine {
Ffmpeg ffmpeg;

// The version must be the one that the headers describe.
static void* Open(std::string_view name, int version) {
  void* const library = dlopen(Format("{0}.so.{1}", name, version).c_str(), RTLD_LAZY);
  if (!library) Fail(Format("films cannot be shown: {0}", dlerror()));
  return library;
}

void LoadFfmpeg() {
  static std::once_flag once;
  std::call_once(once, [] {
    void* const colors = Open("libswscale", LIBSWSCALE_VERSION_MAJOR);
    void* const films = Open("libavformat", LIBAVFORMAT_VERSION_MAJOR);  // uses the other libraries
    const auto find = [=](const char* name) {
      void* const function = dlsym(films, name);
      return function ? function : dlsym(colors, name);
    };
#define F(name) ffmpeg.name = reinterpret_cast<decltype(ffmpeg.name)>(find(#name));
    FFMPEG_FUNCTIONS(F)
#undef F
  });
}
}  // namespace engine
