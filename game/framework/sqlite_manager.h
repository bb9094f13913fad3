// The connections to SQLite files, one for each path. They stay open, for opening costs more than most statements.
#pragma once

#include <map>
#include <memory>

#include "engine/files.h"
#include "engine/job.h"
#include "game/framework/singleton.h"

namespace VX {
class VX_SQLiteManager : public Singleton<VX_SQLiteManager> {
 public:
  // The open connection. None when the path is not open, or when its file is gone or was replaced. Callers must not
  // keep the pointer.
  Database* FindDbConnection(const std::string& path);
  Database& GetDbConnection(const std::string& path);  // a missing file is created
  void Close(const std::string& path);                 // after all writes that were put off

 protected:
  void OnFinalize() override { AwaitWrites(); }

 private:
  std::map<std::string, std::unique_ptr<Database>> databaseConnectionList_;
};
}  // namespace VX
