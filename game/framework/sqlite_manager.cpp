#include "game/framework/sqlite_manager.h"

#include "engine/job.h"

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
  AwaitWrites();
  databaseConnectionList_.erase(path);
}
}  // namespace VX
