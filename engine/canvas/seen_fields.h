// Notices when a field of a component has changed.
#pragma once

#include <vector>

#include "engine/core/core.h"

namespace engine {
class SeenFields {
 public:
  bool Update(const Component& component);  // true: a field has changed since the last call, or this is the first one

 private:
  const struct SeenPlan* plan_ = nullptr;  // shared by all components of a class
  std::vector<std::byte> bytes_;           // copies of small values, and hashes of texts and lists
};
}  // namespace engine
