// The connections to SQLite files, one for each path. They stay open, for opening costs more than most statements.
#pragma once

#include <map>
#include <memory>

#include "engine/files.h"
#include "game/framework/singleton.h"

namespace VX {
class VX_SQLiteManager : public Singleton<VX_SQLiteManager> {
 public:
  // None when it is not open, or when its file has gone or been replaced since. Not to be kept.
  Database* FindDbConnection(const std::string& path);
  Database& GetDbConnection(const std::string& path);  // makes the file when it is missing
  void Close(const std::string& path);

 private:
  std::map<std::string, std::unique_ptr<Database>> databaseConnectionList_;
};
}  // namespace VX
