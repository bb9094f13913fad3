#include "game/framework/sqlite_manager.h"

#include <future>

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

static std::future<void> lastWrite;
void VX_SQLiteManager::WriteLater(std::function<void()> work) {
  lastWrite = std::async(std::launch::async, [before = std::move(lastWrite), work = std::move(work)] {
    if (before.valid()) before.wait();
    work();
  });
}
void VX_SQLiteManager::WaitForWrites() {
  if (lastWrite.valid()) lastWrite.get();
}
}  // namespace VX
