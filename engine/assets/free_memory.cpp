#include <fcntl.h>
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <span>

#include "engine/assets/free_memory.h"
#include "engine/assets/shelf.h"
#include "engine/core/core.h"
#include "engine/core/records/json_text.h"
#include "engine/program.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
Event<> Program::MemoryIsShort;

static const size_t pageSize = size_t(sysconf(_SC_PAGESIZE));

// Code and constants of the program and its libraries, like a driver's compiler. What is needed again comes back from
// the system's file cache, which is faster than loading anything.
static void LeaveUnusedCode() {
  const auto leave = [](dl_phdr_info* library, size_t, void*) {
    for (const ElfW(Phdr) & part : std::span(library->dlpi_phdr, library->dlpi_phnum)) {
      constexpr size_t small = 64 << 10;
      if (part.p_type != PT_LOAD || part.p_flags & PF_W || part.p_filesz < small) continue;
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

void TrimHeap() { malloc_trim(0); }

// The heap asks the system for a block of its own if it has none that is free, and the block has at least this size.
static void MapFrom(size_t size) { mallopt(M_MMAP_THRESHOLD, int(size)); }
static constexpr size_t kUsual = 256 << 20;  // like in PrepareDriver

// Takes all free blocks of at least this size out of the heap.
static std::vector<std::span<std::byte>> TakeFreeBlocks(size_t smallest) {
  constexpr size_t largest = 32 << 20;
  std::vector<std::span<std::byte>> blocks;
  MapFrom(smallest);
  for (size_t size = largest; size >= smallest; size /= 2)
    while (auto* const block = static_cast<std::byte*>(std::malloc(size))) {
      if (block > static_cast<std::byte*>(sbrk(0))) {  // it is not from the heap
        std::free(block);
        break;
      }
      blocks.emplace_back(block, size);
    }
  MapFrom(kUsual);
  return blocks;
}
static void Free(std::span<const std::span<std::byte>> blocks) {
  for (const std::span<std::byte> block : blocks) std::free(block.data());
}

// Another thread cannot do this: the heap would grow while it holds the blocks.
void ReturnLargeBlocks() {
  const FramePart part("returning free memory");
  const std::vector<std::span<std::byte>> blocks = TakeFreeBlocks(512 << 10);
  for (const std::span<std::byte> block : blocks) {
    const size_t skipped = pageSize - reinterpret_cast<uintptr_t>(block.data()) % pageSize;
    ::madvise(block.data() + skipped, (block.size() - skipped) / pageSize * pageSize, MADV_DONTNEED);
  }
  Free(blocks);
}

static constexpr size_t kSparse = 31 << 10;  // a driver's blocks have a little less than 32 KB
SparseBlocks::SparseBlocks() : others_(TakeFreeBlocks(kSparse)) { MapFrom(kSparse); }
SparseBlocks::~SparseBlocks() {
  MapFrom(kUsual);
  Free(others_);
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
  ReturnLargeBlocks();
}

// A phone tells its programs when memory runs short. This system does not, so the program watches itself. What is
// needed stays in use after a warning, so the next one comes only after further growth.
void WatchMemory() {
  constexpr size_t mega = 1 << 20, most = 240 * mega, mostOfFiles = 36 * mega, mostOwn = 200 * mega, growth = 20 * mega;
  constexpr int framesToFree = 10;
  static size_t least = 0;
  static int frames = 0;
  if (++frames % 2) return;
  const auto [resident, ofFiles] = Program::UsedMemory();
  // A driver that compiles needs most of its code for a while.
  constexpr size_t much = 275 * mega;
  static double left = 0;
  const double patience = resident > much ? 0.3 : 2;
  if (const double now = SteadyTime(); resident > most && ofFiles > mostOfFiles && now > left + patience) {
    left = now;
    LeaveUnusedCode();
  }
  const size_t own = resident - ofFiles;
  // This costs a frame, so it is for the rare moment when nothing else has helped in time, like the first one of a
  // stage.
  constexpr size_t nearLimit = 280 * mega, more = 16 * mega;
  static size_t kept = 0;  // after the last time
  kept = std::min(kept, own);
  if (resident > nearLimit && own > kept + more) {
    TrimHeap();
    const Program::Memory rest = Program::UsedMemory();
    kept = rest.resident - rest.ofFiles;
  }
  least = frames <= framesToFree ? own : std::min(least, own);
  if (own < std::max(mostOwn, least + growth)) return;
  frames = 0;
  Program::MemoryIsShort();
}
}  // namespace engine
