/*
 * Lays a dark disc under each foot that fades as the foot rises. LateUpdate does nothing until
 * Attach has found the feet, and OnDestroy removes the discs.
 */
#include "game/characters/foot_shadows.h"

namespace Live {
REGISTER(FootShadows)

void FootShadows::Attach(const GameObject& body) {
  body_ = body.GetBelow<MeshRenderer>();
  for (const int i : {0, 1}) {
    feet_[i] = body.GetBelow(i ? "Right_Foot" : "Left_Foot");
    marks_[i] = FloorMark::Make(Object(), 0.012f);
  }
}

void FootShadows::LateUpdate() {
  for (const int i : {0, 1}) {
    if (!feet_[i]) return;
    const vec3 foot = feet_[i]->Position();
    // Full 0.4 up to a height of 0.12, 0.2 at 0.32, nothing from 0.52.
    const float dark = body_->isVisible ? 0.4f * Clamp01(1.3f - foot.y * 2.5f) : 0;
    marks_[i]->Show(foot + feet_[i]->VectorToWorld({0, 0, 0.03f}), {0, 0, 1}, {0.16f, 0.18f}, {0, 0, 0, dark});
  }
}

void FootShadows::OnDestroy() {
  for (const Ref<FloorMark>& mark : marks_)
    if (mark) mark->Object()->Destroy();
}
}  // namespace Live
