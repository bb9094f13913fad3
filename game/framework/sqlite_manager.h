// The connections to SQLite files, one for each path. They stay open, for opening costs more than most statements.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/files.h"
#include "game/framework/singleton.h"

namespace VX {
class VX_SQLiteManager : public Singleton<VX_SQLiteManager> {
 public:
  // The open connection. None when the path is not open, or when its file is gone or was replaced. Callers must not
  // keep the pointer.
  Database* FindDbConnection(const std::string& path);
  Database& GetDbConnection(const std::string& path);  // a missing file is created
  void Close(const std::string& path);

  // Runs `work` on another thread, after all that was given before. It uses its own connections. Close waits for it,
  // and so does the end of the program.
  void WriteLater(std::function<void()> work);
  void WaitForWrites();

 protected:
  void OnFinalize() override { WaitForWrites(); }

 private:
  std::map<std::string, std::unique_ptr<Database>> databaseConnectionList_;
};
}  // namespace VX
