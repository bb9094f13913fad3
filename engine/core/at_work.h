#pragma once

#include <atomic>

namespace engine {
// Exists while a request, a file or a decoder is in progress, on any thread. A headless program runs as fast as the
// machine can, but meanwhile no faster than real time.
class AtWork {
 public:
  AtWork() noexcept { ++count; }
  AtWork(const AtWork&) noexcept : AtWork() {}
  ~AtWork() { --count; }
  static bool Anywhere() { return count > 0; }

 private:
  inline static std::atomic<int> count = 0;
};
}  // namespace engine
