// Keeps hair and skirts outside of a part of the body: a capsule from its object to another one, which move with the
// character.
#pragma once

#include "engine/engine.h"
#include "engine/rotation.h"

namespace Live {
using namespace engine;

class CapsuleCollider : public Component {
  FIELDS_OF(CapsuleCollider, Component)

 public:
  Ref<GameObject> child;   // the far end; its own object makes a ball
  float radius = 0.06f;    // of a character of usual size
  vec3 offsetPosition{0};  // of both ends, and turns with the object

  void BeginFrame();       // reads where both ends are now
  void Move(float share);  // to their places at this share of the frame
  // Both return whether the capsule was hit. The first moves the ball out of it. The second takes a line between two
  // balls and moves both, the nearer one more.
  bool PushOut(vec3& center, float ballRadius) const;
  bool PushOut(vec3& a, vec3& b, float ballRadius) const;

 private:
  struct Ends {
    vec3 start{0}, finish{0};
  };
  Ends before_, now_, ends_;
  float scaledRadius_ = 0;
  bool hasMoved_ = false;
};
}  // namespace Live
