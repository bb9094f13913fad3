#include "engine/io/bad_disk.h"

#include <signal.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>

namespace engine {
static std::atomic<int> writes = 0;  // several threads may write
static int deadlyWrite = 0, fullFrom = 0;

static bool IsDeadly() { return ++writes == deadlyWrite; }
static void Die() {
  raise(SIGKILL);
  pause();
}
static ssize_t Write(int file, const void* bytes, size_t size, off_t at) {
  if (IsDeadly()) {
    [[maybe_unused]] const ssize_t half = pwrite(file, bytes, size / 2, at);
    Die();
  }
  struct stat now;
  if (fullFrom && writes >= fullFrom && !fstat(file, &now) && at + off_t(size) > now.st_size) return errno = ENOSPC, -1;
  return pwrite(file, bytes, size, at);
}
static int Cut(int file, off_t size) {
  if (IsDeadly()) Die();
  return ftruncate(file, size);
}
static int Unlink(const char* path) {
  if (IsDeadly()) Die();
  return unlink(path);
}

static void Begin() {
  writes = 0;
  deadlyWrite = fullFrom = 0;
  sqlite3_vfs* disk = sqlite3_vfs_find(nullptr);
  const auto replace = [&](const char* call, auto* with) {
    if (disk->xGetSystemCall(disk, call)) disk->xSetSystemCall(disk, call, reinterpret_cast<sqlite3_syscall_ptr>(with));
  };
  replace("pwrite", Write);
  replace("pwrite64", Write);
  replace("ftruncate", Cut);
  replace("unlink", Unlink);
}
bool WasDiskReached() { return fullFrom && writes >= fullFrom; }
void DieAtWrite(int n) {
  Begin();
  deadlyWrite = n;
}
void FillDiskAtWrite(int n) {
  Begin();
  fullFrom = n;
}
}  // namespace engine
