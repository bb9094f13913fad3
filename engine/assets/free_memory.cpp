#include <fcntl.h>
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <set>
#include <span>

#include "engine/assets/free_memory.h"
#include "engine/assets/loaded_bundles.h"
#include "engine/core/core.h"
#include "engine/core/records/json_text.h"
#include "engine/platform/screen.h"
#include "engine/program.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
Event<> Program::MemoryIsShort;

static const size_t pageSize = size_t(sysconf(_SC_PAGESIZE));

// The code of the program and its libraries takes 100 MB. Half of that is the compiler of a driver in software, and
// much of the rest was only needed at the start. What is used again comes back from the system's file cache.
static void LeaveCode() {
  const auto leave = [](dl_phdr_info* library, size_t, void*) {
    for (const ElfW(Phdr) & part : std::span(library->dlpi_phdr, library->dlpi_phnum)) {
      if (part.p_type != PT_LOAD || part.p_flags & PF_W) continue;
      const uintptr_t at = library->dlpi_addr + part.p_vaddr, begin = at / pageSize * pageSize;
      ::madvise(reinterpret_cast<void*>(begin), at + part.p_filesz - begin, MADV_DONTNEED);
    }
    return 0;
  };
  dl_iterate_phdr(leave, nullptr);  // no library can leave meanwhile
}

Program::Memory Program::UsedMemory() {
  static const int file = ::open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
  char text[128] = {};
  size_t resident = 0, ofFiles = 0;
  if (::pread(file, text, sizeof text - 1, 0) <= 0 || std::sscanf(text, "%*d %zu %zu", &resident, &ofFiles) != 2)
    return {};
  return {resident * pageSize, ofFiles * pageSize};
}

// The next picture needs much of the memory that the last one has left, and the system takes several milliseconds for
// each megabyte that comes back. So free memory stays as long as there is not much of it.
static bool IsMuchUsed() {
  constexpr size_t much = 200 << 20;
  return Program::UsedMemory().resident > much;
}

// The driver allocates and frees megabytes in every frame. Keeping them in the heap avoids mapping and clearing memory
// again, which would cost a song half as much processor time once more.
static constexpr size_t kUsual = 32 << 20;

static std::mutex sizesMutex;
static auto& sizes = *new std::multiset<size_t>{kUsual};  // of all BlocksFromSystem

BlocksFromSystem::BlocksFromSystem(size_t smallest) : smallest_(smallest) {
  const std::lock_guard lock(sizesMutex);
  sizes.insert(smallest_);
  mallopt(M_MMAP_THRESHOLD, int(*sizes.begin()));
}
BlocksFromSystem::~BlocksFromSystem() {
  const std::lock_guard lock(sizesMutex);
  sizes.erase(sizes.find(smallest_));
  mallopt(M_MMAP_THRESHOLD, int(*sizes.begin()));
}

void PrepareHeap() {
  mallopt(M_MMAP_THRESHOLD, int(kUsual));
  mallopt(M_TRIM_THRESHOLD, 512 << 20);
  mallopt(M_ARENA_MAX, 1);  // separate heaps of threads would keep what loading needed only for a moment
}

FreeBlocks::FreeBlocks(size_t smallest) : others_(smallest) {
  constexpr size_t largest = 32 << 20;
  const auto* const end = static_cast<std::byte*>(sbrk(0));  // of the heap, which must not grow for this
  for (size_t size = largest; size >= smallest; size /= 2)
    while (auto* const block = static_cast<std::byte*>(std::malloc(size))) {
      if (block + size > end) {
        std::free(block);
        break;
      }
      all.emplace_back(block, size);
    }
}
FreeBlocks::~FreeBlocks() {
  for (const std::span<std::byte> block : all) std::free(block.data());
}

// Returns at most this much of a block, and tells how much that was.
static size_t Return(std::span<std::byte> block, size_t most) {
  constexpr size_t step = 1 << 20;
  size_t returned = 0;
  const size_t skipped = pageSize - reinterpret_cast<uintptr_t>(block.data()) % pageSize;
  for (size_t at = skipped; at + pageSize <= block.size() && returned < most; at += step) {
    const size_t size = std::min(step, block.size() - at) / pageSize * pageSize;
    std::array<unsigned char, step / 4096> areThere;
    if (::mincore(block.data() + at, size, areThere.data())) continue;
    const auto count = std::count_if(areThere.begin(), areThere.begin() + ptrdiff_t(size / pageSize),
                                     [](auto page) { return page & 1; });
    if (!count) continue;
    ::madvise(block.data() + at, size, MADV_DONTNEED);
    returned += size_t(count) * pageSize;
  }
  return returned;
}

// Gives pages of large free blocks back to the system, which takes about half a millisecond for each megabyte. False:
// there are more than `most` bytes of them.
static bool ReturnLargeBlocks(size_t most) {
  const FramePart part("returning free memory");
  const FreeBlocks blocks(512 << 10);
  size_t returned = 0;
  for (const std::span<std::byte> block : blocks.all)
    if (returned < most) returned += Return(block, most - returned);
  return returned < most;
}

void TrimHeap() {
  if (!IsMuchUsed()) return;
  constexpr size_t step = 8 << 20;
  while (IsMuchUsed() && !ReturnLargeBlocks(step)) {}
  if (IsMuchUsed()) malloc_trim(0);  // smaller ones, too. A live leaves 40 MB of them.
}

Task ReturnFreeMemory() {
  const auto work = [](std::string_view name, auto call) {
    const FramePart part(name);
    call();
  };
  work("unloading pictures", [] { LoadedBundles::LeaveUnseenPictures(0); });
  work("freeing targets", [] { TextureOnGpu::FreeOld(0); });
  work("leaving glyphs", Glyphs::LeaveUnseen);
  while (!PlaceOnPage::LeaveSparsePages()) co_await NextFrame();
  PlaceOnPage::lastLoading = 0;                      // no picture is expected that would need an empty page
  for (int i = 0; i < 3; ++i) co_await NextFrame();  // a texture takes memory until the frames that show it are drawn
  if (GlIsThere()) work("the shader compiler", [] { gl.ReleaseShaderCompiler(); });
  work("parsers", ForgetLargeParsers);
  constexpr size_t step = 8 << 20;
  constexpr int most = 8;  // steps; a song uses some free blocks again in each frame
  for (int i = 0; i < most && IsMuchUsed() && !ReturnLargeBlocks(step); ++i) co_await NextFrame();
}

// A phone tells its programs when memory runs short. This system does not, so the program watches itself. What is
// needed stays in use after a warning, so the next one comes only after further growth.
void WatchMemory() {
  constexpr size_t mega = 1 << 20, mostOwn = 200 * mega, growth = 20 * mega;
  constexpr int framesToFree = 10;
  static size_t least = 0;
  static int frames = 0;
  if (++frames % 2) return;
  const Program::Memory memory = Program::UsedMemory();
  const size_t own = memory.resident - memory.ofFiles;
  // Near the limit, free memory goes back in small steps, which stop no frame of a song.
  constexpr size_t limit = 300 * mega, nearLimit = 260 * mega, step = 8 * mega;
  constexpr int mostSteps = 6;  // a song uses some free blocks again in each frame
  // The seconds between them are the fewer the nearer the limit is.
  const double patience = std::max(0.5, (double(limit) - double(memory.resident)) / mega * 0.05);
  static double returned = 0;
  static int steps = 0;
  if (memory.resident > nearLimit && SteadyTime() > returned + patience) {
    if (!steps) ForgetLargeParsers();
    if (!steps && Screen::DrawsInSoftware()) LeaveCode();  // others have no compiler as large, and take more anyway
    if (ReturnLargeBlocks(step) || ++steps == mostSteps) returned = SteadyTime(), steps = 0;
  }
  least = frames <= framesToFree ? own : std::min(least, own);
  if (own < std::max(mostOwn, least + growth)) return;
  frames = 0;
  Program::MemoryIsShort();
}
}  // namespace engine
