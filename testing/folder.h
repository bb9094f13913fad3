#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

#include "engine/device.h"
#include "engine/job.h"

namespace engine {
// A new, empty folder, for example for the files of a server.
struct NewFolder {
  explicit NewFolder(std::string path = Make()) : path(std::move(path)) {}
  ~NewFolder() {
    std::error_code busy;  // a thread that is still at work may remove a file of its own meanwhile
    do std::filesystem::remove_all(path, busy);
    while (busy == std::errc::no_such_file_or_directory || busy == std::errc::directory_not_empty);
  }
  NewFolder(const NewFolder&) = delete;
  static std::string Make() {
    std::string path = (std::filesystem::temp_directory_path() / "gosen-XXXXXX").string();
    if (!mkdtemp(path.data())) abort();
    return path + '/';
  }
  std::string path;
};

// An empty folder for the saved files of a test. To be made before anything asks for Files::Saved, which remembers it
// until the end of the process. So the next test gets the same one, empty again.
struct TestFolder : NewFolder {
  TestFolder() : NewFolder(count++ ? Make() : First()) {
    std::filesystem::create_directory(path);
    setenv("GOSEN_SAVED", path.c_str(), 1);
  }
  ~TestFolder() {
    AwaitWrites();
    Device::ForgetSavedFiles();
    --count;
  }

 private:
  static const std::string& First() {
    static const std::string first = Make();
    return first;
  }
  static inline int count = 0;  // those that exist
};
}  // namespace engine
