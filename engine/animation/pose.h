// The values that clips animate below an object.
#pragma once

#include <array>
#include <memory_resource>

#include "engine/animator.h"

namespace engine {
// Blends the clips of a frame and writes the result to the objects. It remembers the original value of everything that
// a clip has animated.
class Pose {
 public:
  enum class Base { Rest, AsItStands };

  void Begin(Base base);
  void PutBack(GameObject& root, const Ref<Clip>& clip);  // what this clip animates returns to its original state
  // Blends a clip over those that were added before. With `covers`, values that this clip does not animate return to
  // their original state.
  void Add(GameObject& root, const Ref<Clip>& clip, float time, float share, bool covers);
  void Write();
  void SearchAgain();  // searches again for objects that were missing

 private:
  struct AnimatedValue {
    Ref<Thing> owner;
    float* at = nullptr;
    uint8_t floats = 0;
    bool turns = false;
    uint32_t touched = 0;
    std::array<float, 4> rest{}, now{};
  };
  static std::pmr::memory_resource* Memory();  // faces change all the time
  struct Bound {
    Ref<Clip> clip;
    std::pmr::vector<uint32_t> values;   // for each track an index into values_; ~0: there is no such object
    std::pmr::vector<uint32_t> cursors;  // for each track the last key before the current time
    bool searchesAgain = false;          // for objects that were missing
  };
  Bound& Bind(GameObject& root, const Ref<Clip>& clip);
  uint32_t Find(GameObject& root, const Clip::Track& track);

  std::vector<AnimatedValue> values_;
  std::pmr::vector<Bound> bound_{Memory()};
  uint32_t touch_ = 0;
};
}  // namespace engine
