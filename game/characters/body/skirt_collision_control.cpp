#include "game/characters/body/skirt_collision_control.h"

namespace Live {
REGISTER(SkirtCollisionControl)

Ref<CapsuleCollider> SkirtCollisionControl::Thigh(int part) const {
  const Ref<GameObject> bone = Object()->GetBelow(part % 2 ? "Right_Up_Leg" : "Left_Up_Leg");
  return bone ? bone->Get<CapsuleCollider>() : nullptr;
}
void SkirtCollisionControl::SetCollisionSize(int part, float radius) const {
  if (const Ref<CapsuleCollider> thigh = Thigh(part)) thigh->ChangeRadius(radius, 0);
}
void SkirtCollisionControl::SetCollisionCenter(int part, const vec3& way) const {
  if (const Ref<CapsuleCollider> thigh = Thigh(part)) thigh->ChangeOffset(thigh->Offset() + way, 0);
}
}  // namespace Live
