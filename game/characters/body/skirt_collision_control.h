// Sizes and moves what keeps a skirt off the legs. It belongs to her body:
//
//   unit->body->Get<SkirtCollisionControl>()->SetCollisionSize(SkirtCollisionControl::LeftThigh, 0.1f);
#pragma once

#include "game/characters/physics/capsule_collider.h"

namespace Live {
class SkirtCollisionControl : public Component {
  FIELDS_OF(SkirtCollisionControl, Component)

 public:
  enum Part { LeftThigh, RightThigh };  // higher numbers begin anew
  void SetCollisionSize(int part, float radius) const;
  void SetCollisionCenter(int part, const vec3& way) const;  // from where it is now

 private:
  Ref<CapsuleCollider> Thigh(int part) const;
};
}  // namespace Live
