#include <fcntl.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "engine/assets/shelf.h"
#include "engine/core/core.h"
#include "engine/core/records/json_text.h"
#include "engine/program.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
Event<> Program::MemoryIsShort;

void TrimHeap() { malloc_trim(0); }

Task ReturnFreeMemory() {
  Shelf::LeaveUnseenPictures(0);
  TextureOnGpu::FreeOld(0);
  PlaceOnPage::LeaveSparsePages();
  Glyphs::LeaveUnseen();
  PlaceOnPage::lastLoading = 0;                      // no picture is expected that would need an empty page
  for (int i = 0; i < 3; ++i) co_await NextFrame();  // a texture takes memory until the frames that show it are drawn
  if (GlIsThere()) gl.ReleaseShaderCompiler();       // it comes back with the next new shader
  ForgetLargeParsers();
  TrimHeap();
}

// Files that are only read do not count: the system takes their pages back when it wants.
static int OwnMegabytes() {
  static const int file = ::open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
  char text[128] = {};
  long resident = 0, shared = 0;
  if (::pread(file, text, sizeof text - 1, 0) <= 0 || std::sscanf(text, "%*d %ld %ld", &resident, &shared) != 2)
    return 0;
  return int((resident - shared) * sysconf(_SC_PAGESIZE) >> 20);
}

// A phone tells its programs when memory runs short. This system does not, so the program watches itself. What is
// needed stays in use after a warning, so the next one comes only after further growth.
void WatchMemory() {
  constexpr int most = 160, growth = 30;
  constexpr int framesToFree = 10;
  static int least = 0, frames = 0;
  if (++frames % 2) return;
  const int now = OwnMegabytes();
  least = frames <= framesToFree ? now : std::min(least, now);
  if (now < std::max(most, least + growth)) return;
  frames = 0;
  Program::MemoryIsShort();
}
}  // namespace engine
