#include <fcntl.h>
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <span>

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

static const size_t pageSize = size_t(sysconf(_SC_PAGESIZE));

// Code and constants of the program and its large libraries, like a driver's compiler. What is needed again comes back
// from the system's file cache, which is faster than loading anything.
static void LeaveUnusedCode() {
  const auto leave = [](dl_phdr_info* library, size_t, void*) {
    for (const ElfW(Phdr) & part : std::span(library->dlpi_phdr, library->dlpi_phnum)) {
      constexpr size_t large = 4 << 20;
      if (part.p_type != PT_LOAD || part.p_flags & PF_W || part.p_filesz < large) continue;
      const uintptr_t at = library->dlpi_addr + part.p_vaddr, begin = at / pageSize * pageSize;
      ::madvise(reinterpret_cast<void*>(begin), at + part.p_filesz - begin, MADV_DONTNEED);
    }
    return 0;
  };
  dl_iterate_phdr(leave, nullptr);
}

Program::Memory Program::UsedMemory() {
  static const int file = ::open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
  char text[128] = {};
  size_t resident = 0, ofFiles = 0;
  if (::pread(file, text, sizeof text - 1, 0) <= 0 || std::sscanf(text, "%*d %zu %zu", &resident, &ofFiles) != 2)
    return {};
  return {resident * pageSize, ofFiles * pageSize};
}

// A phone tells its programs when memory runs short. This system does not, so the program watches itself. What is
// needed stays in use after a warning, so the next one comes only after further growth.
void WatchMemory() {
  constexpr size_t mega = 1 << 20, most = 240 * mega, mostOfFiles = 60 * mega, mostOwn = 205 * mega, growth = 20 * mega;
  constexpr int framesToFree = 10;
  static size_t least = 0;
  static int frames = 0;
  if (++frames % 2) return;
  const auto [resident, ofFiles] = Program::UsedMemory();
  if (resident > most && ofFiles > mostOfFiles) LeaveUnusedCode();
  const size_t own = resident - ofFiles;
  least = frames <= framesToFree ? own : std::min(least, own);
  if (own < std::max(mostOwn, least + growth)) return;
  frames = 0;
  Program::MemoryIsShort();
}
}  // namespace engine
