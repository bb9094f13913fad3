// Simulates swinging hair. Springs pull the tip of each joint back to its rest position, and capsules keep the hair
// outside of arms, trunk and head.
#pragma once

#include "engine/engine.h"
#include "engine/rotation.h"

namespace Live {
using namespace engine;

class Hair {
 public:
  void Attach(const GameObject& head, const GameObject& body);  // simulates all chains of joints below the head
  void Update(bool hasJumped);  // hasJumped: the body has changed its place, so the hair starts at rest

 private:
  struct Joint {
    Ref<GameObject> object;
    int parent;            // index of the joint above; -1: the head
    vec3 root, direction;  // relative to the parent; the direction leads to the tip at rest and has length 1
    float length;
    vec3 tip, lastTip, position;  // in the world
    quat rotation;
  };
  struct Capsule {
    Ref<GameObject> from, to;
    float radius;
    vec3 a, b;
  };
  void AddChain(const Ref<GameObject>& object, int parent);
  void Simulate(bool startsAtRest);
  vec3 PushOut(vec3 tip, const vec3& root, float length) const;

  Ref<GameObject> head_;
  std::vector<Joint> joints_;
  std::vector<Capsule> capsules_;
};
}  // namespace Live
