#include "game/framework/sqlite_manager.h"

#include <deque>
#include <future>
#include <mutex>

namespace VX {
Database* VX_SQLiteManager::FindDbConnection(const std::string& path) {
  const auto found = databaseConnectionList_.find(path);
  return found == databaseConnectionList_.end() || found->second->HasMoved() ? nullptr : found->second.get();
}

Database& VX_SQLiteManager::GetDbConnection(const std::string& path) {
  if (Database* open = FindDbConnection(path)) return *open;
  Close(path);
  return *databaseConnectionList_.emplace(path, std::make_unique<Database>(path)).first->second;
}

void VX_SQLiteManager::Close(const std::string& path) {
  WaitForWrites();
  databaseConnectionList_.erase(path);
}

static std::mutex mutex;
static std::deque<std::function<void()>> waiting;
static bool isWriting = false;
static std::future<void> writer;  // is destroyed first, and so the end of the program waits for it

static void WriteAll() {
  std::unique_lock lock(mutex);
  while (!waiting.empty()) {
    const std::function<void()> work = std::move(waiting.front());
    waiting.pop_front();
    lock.unlock();
    work();
    lock.lock();
  }
  isWriting = false;
}
void VX_SQLiteManager::WriteLater(std::function<void()> work) {
  {
    const std::lock_guard lock(mutex);
    waiting.push_back(std::move(work));
    if (std::exchange(isWriting, true)) return;
  }
  writer = std::async(WriteAll);
}
void VX_SQLiteManager::WaitForWrites() {
  if (writer.valid()) writer.wait();
}
}  // namespace VX
