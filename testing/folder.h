// An empty folder for the saved files of a test. To be made before anything asks for Files::Saved.
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

namespace engine {
struct TestFolder {
  TestFolder() {
    path = (std::filesystem::temp_directory_path() / "gosen-XXXXXX").string();
    if (!mkdtemp(path.data())) abort();
    path += '/';
    setenv("GOSEN_SAVED", path.c_str(), 1);
  }
  ~TestFolder() {
    std::error_code busy;  // a thread that is still at work may remove a file of its own meanwhile
    do std::filesystem::remove_all(path, busy);
    while (busy == std::errc::no_such_file_or_directory || busy == std::errc::directory_not_empty);
  }
  std::string path;
};
}  // namespace engine
