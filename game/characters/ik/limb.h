// Bends an arm or a leg so that its end reaches a point.
#pragma once

#include "engine/engine.h"
#include "engine/rotation.h"
#include "game/framework/words.h"

namespace Live {
using namespace engine;

struct Limb {
  Ref<GameObject> upper, lower, end;  // the objects of shoulder, elbow and hand, or of hip, knee and foot

  explicit operator bool() const { return upper && lower && end; }
  // The end keeps its rotation. It comes as near as the limb is long. Without `bendTo`, a point to which elbow or knee
  // point, the limb bends as before.
  void Reach(const vec3& point, const vec3* bendTo = nullptr, float bendWeight = 1) const;
};
}  // namespace Live
