// Keeps hair and skirts outside of a part of the body: a capsule from its object to another one, which move with the
// character.
#pragma once

#include "engine/engine.h"
#include "engine/rotation.h"
#include "engine/tween.h"

namespace Live {
using namespace engine;

class CapsuleCollider : public Component {
  FIELDS_OF(CapsuleCollider, Component)

 public:
  // The far end; its own object makes a ball. The radius is that of a character of usual size, and the offset moves
  // both ends and turns with the object.
  void SetUp(Ref<GameObject> child, float radius, const vec3& offset = vec3(0));
  // Songs change them for a while. Each change ends the one before.
  void ChangeRadius(float radius, float seconds);
  void ChangeOffset(const vec3& offset, float seconds);
  const vec3& Offset() const { return offset_; }
  void Reset(float radius = -1, float seconds = 0);  // below 0: its own

  void BeginFrame();  // reads where both ends are now
  std::pair<vec3, vec3> Now() const { return {now_.start, now_.finish}; }
  float Radius() const { return scaledRadius_; }
  void Move(float share);  // to their places at this share of the frame
  // Both return whether the capsule was hit. The first moves the ball out of it. The second takes a line between two
  // balls and moves both, the nearer one more.
  bool PushOut(vec3& center, float ballRadius) const;
  bool PushOut(vec3& a, vec3& b, float ballRadius) const;
  bool PushUp(vec3& center, float ballRadius) const;  // so that the ball lies on top; never for an upright capsule

 private:
  struct Ends {
    vec3 start{0}, finish{0};
  };
  Ref<GameObject> child_;
  float radius_ = 0.06f, firstRadius_ = 0.06f;
  vec3 offset_{0}, firstOffset_{0};
  Tween radiusTween_, offsetTween_;
  Ends before_, now_, ends_;
  float scaledRadius_ = 0;
  bool hasMoved_ = false;
};
}  // namespace Live
