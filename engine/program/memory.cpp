#include <fcntl.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "engine/assets/loaded_bundles.h"
#include "engine/core/core.h"
#include "engine/core/records/json_text.h"
#include "engine/program.h"
#include "engine/program/frame.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
Event<> Program::MemoryIsShort;

// Otherwise, each thread that loads something gets a heap of its own, which keeps what was only needed for that: 80 MB
// in a day's play.
[[maybe_unused]] static const int isOneHeap = mallopt(M_ARENA_MAX, 1);

size_t Program::UsedMemory() {
  static const int file = ::open("/proc/self/status", O_RDONLY | O_CLOEXEC);
  char text[4096] = {};
  if (::pread(file, text, sizeof text - 1, 0) <= 0) return 0;
  size_t kilobytes = 0;
  for (const char* name : {"RssAnon:", "RssShmem:"})
    if (const char* const at = std::strstr(text, name)) kilobytes += std::strtoul(at + std::strlen(name), nullptr, 10);
  return kilobytes << 10;
}

void Program::ReturnFreeMemory() {
  constexpr size_t much = 240 << 20;
  if (UsedMemory() <= much) return;
  const FramePart part("returning free memory");
  malloc_trim(0);
}

static size_t mostUsed = 0;
size_t Program::MostUsedMemory() { return mostUsed; }

Task FreeUnused() {
  const auto work = [](std::string_view name, auto call) {
    const FramePart part(name);
    call();
  };
  work("unloading pictures", [] { LoadedBundles::LeaveUnseenPictures(0); });
  work("freeing targets", [] { TextureOnGpu::FreeOld(0); });
  work("leaving glyphs", Glyphs::LeaveUnseen);
  while (!PlaceOnPage::LeaveSparsePages()) co_await NextFrame();
  if (GlIsThere()) work("the shader compiler", [] { gl.ReleaseShaderCompiler(); });
  work("parsers", ForgetLargeParsers);
}

// A phone tells its programs when memory runs short. This system does not, so the program watches itself. What is
// needed stays in use after a warning, so the next one comes only after further growth.
void WatchMemory() {
  constexpr size_t much = 200 << 20, growth = 20 << 20;
  constexpr int framesToFree = 10;
  static size_t least = 0;
  static int64_t warnedIn = 0;
  const bool isBeingFreed = Now.frame <= warnedIn + framesToFree;
  // Only what is loaded needs much at once, and asking the system in each frame would take longer than some screens.
  if (!isBeingFreed && !AtWork::Anywhere() && Now.frame % Now.rate) return;
  const size_t used = Program::UsedMemory();
  mostUsed = std::max(mostUsed, used);
  least = isBeingFreed ? used : std::min(least, used);
  if (used < std::max(much, least + growth)) return;
  warnedIn = Now.frame;
  Program::MemoryIsShort();
}
}  // namespace engine
