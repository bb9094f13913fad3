// What clips move below one object.
#pragma once

#include <array>

#include "engine/animator.h"

namespace engine {
// Each value that a clip has ever moved is known with what it was before. A frame's pose is put together here, clip by
// clip, and then written.
class Pose {
 public:
  enum class Base { Rest, AsItStands };

  void Begin(Base base);
  // Mixes the moment in over what was added before. `covers`: values that this clip does not move go back to rest.
  void Add(GameObject& root, const Ref<Clip>& clip, float time, float share, bool covers);
  void Write();
  void LookAgain();  // for what has come since a path led nowhere

 private:
  struct Place {
    Ref<Thing> owner;
    float* at = nullptr;
    uint8_t floats = 0;
    bool turns = false;
    uint32_t touched = 0;
    std::array<float, 4> rest{}, now{};
  };
  struct Bound {
    Ref<Clip> clip;
    std::vector<uint32_t> places;   // of its tracks; ~0: its path leads nowhere
    std::vector<uint32_t> cursors;  // the last key that was passed
  };
  Bound& Bind(GameObject& root, const Ref<Clip>& clip);
  uint32_t Find(GameObject& root, const Clip::Track& track);

  std::vector<Place> places_;
  std::vector<Bound> bound_;
  uint32_t touch_ = 0;
};
}  // namespace engine
