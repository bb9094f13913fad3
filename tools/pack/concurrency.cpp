#include "tools/pack/concurrency.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <thread>
#include <vector>

namespace pack {
void ForAll(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  const auto go = [&] {
    for (size_t i = next++; i < count; i = next++) work(i);
  };
  std::vector<std::jthread> others;
  for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i) others.emplace_back(go);
  go();
}

Turn::Turn(const std::string& folder) {
  std::filesystem::create_directories(folder);
  folder_ = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  ::flock(folder_, LOCK_EX);
}
Turn::~Turn() { ::close(folder_); }
}  // namespace pack
