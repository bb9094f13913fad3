// The values that the fields of a widget had when it was last looked at.
#pragma once

#include <vector>

#include "engine/core/core.h"

namespace engine {
class SeenFields {
 public:
  bool Look(const Component& component);  // true: it is the first time, or one has changed

 private:
  const struct SeenPlan* plan_ = nullptr;  // of its class
  std::vector<std::byte> bytes_;           // plain values, lives of what is referred to, hashes of texts and lists
};
}  // namespace engine
