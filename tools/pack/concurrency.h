// Packing on all cores, and beside other packers.
#pragma once

#include <functional>
#include <string>

namespace pack {
// Calls work(0) to work(count - 1) on all cores.
void ForAll(size_t count, const std::function<void(size_t)>& work);

// Packers that write into the same folder take turns: another one waits as long as this exists.
class Turn {
 public:
  explicit Turn(const std::string& folder);
  ~Turn();
  Turn(const Turn&) = delete;

 private:
  int folder_;
};
}  // namespace pack
