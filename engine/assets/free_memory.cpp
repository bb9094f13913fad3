#include <fcntl.h>
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <span>

#include "engine/assets/shelf.h"
#include "engine/core/core.h"
#include "engine/core/records/json_text.h"
#include "engine/job.h"
#include "engine/program.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
Event<> Program::MemoryIsShort;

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

namespace {
struct FreeBlocks {
  std::vector<std::pair<std::byte*, size_t>> all;
  FreeBlocks() = default;
  FreeBlocks(const FreeBlocks&) = delete;
  ~FreeBlocks() {
    for (const auto& [start, size] : all) std::free(start);
  }
  void GiveBack() const {
    for (const auto& [start, size] : all) {
      const size_t skipped = pageSize - reinterpret_cast<uintptr_t>(start) % pageSize;
      madvise(start + skipped, (size - skipped) / pageSize * pageSize, MADV_DONTNEED);
    }
  }
};
}  // namespace

// malloc_trim would take up to 90 ms, in which no thread gets memory. So the free blocks are taken out of the heap, and
// another thread gives back their pages before they return to it. That misses the smallest ones, so the program takes
// the time when it is near its limit.
void TrimHeap() {
  const FramePart part("returning free memory");
  constexpr size_t high = 180 << 20;
  if (const auto [resident, ofFiles] = Program::UsedMemory(); resident - ofFiles > high) return void(malloc_trim(0));
  constexpr size_t largest = 32 << 20, smallest = 16 << 10;
  const auto blocks = std::make_shared<FreeBlocks>();
  size_t rest = mallinfo2().fordblks;
  for (size_t size = largest; size >= smallest; size /= 2)
    for (const void* end = sbrk(0); size <= rest && sbrk(0) == end; rest -= size) {  // until the heap grows
      auto* const block = static_cast<std::byte*>(std::malloc(size));
      if (!block) return;
      blocks->all.emplace_back(block, size);
    }
  RunInBackground(
      nullptr, [blocks] { blocks->GiveBack(); }, nullptr);
}

Task ReturnFreeMemory() {
  const auto work = [](std::string_view name, auto call) {
    const FramePart part(name);
    call();
  };
  work("unloading pictures", [] { Shelf::LeaveUnseenPictures(0); });
  work("freeing targets", [] { TextureOnGpu::FreeOld(0); });
  work("leaving glyphs", Glyphs::LeaveUnseen);
  while (!PlaceOnPage::LeaveSparsePages()) co_await NextFrame();
  PlaceOnPage::lastLoading = 0;                      // no picture is expected that would need an empty page
  for (int i = 0; i < 3; ++i) co_await NextFrame();  // a texture takes memory until the frames that show it are drawn
  if (GlIsThere()) work("the shader compiler", [] { gl.ReleaseShaderCompiler(); });
  work("parsers", ForgetLargeParsers);
  TrimHeap();
}

// A phone tells its programs when memory runs short. This system does not, so the program watches itself. What is
// needed stays in use after a warning, so the next one comes only after further growth.
void WatchMemory() {
  constexpr size_t mega = 1 << 20, most = 240 * mega, mostOfFiles = 60 * mega, mostOwn = 200 * mega, growth = 20 * mega;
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
