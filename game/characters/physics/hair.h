// Hair that swings: each joint's tip is drawn back to where it would rest, and keeps off arms, trunk and head.
#pragma once

#include "engine/engine.h"
#include "engine/rotation.h"

namespace Live {
using namespace engine;

class Hair {
 public:
  void Find(const GameObject& body);  // all chains below its head
  void Step(bool isNew);              // new: the body was elsewhere a moment ago

 private:
  struct Joint {
    Ref<GameObject> object;
    int above;       // -1: it grows from the head
    vec3 root, way;  // as seen from the joint above; way: to its tip at rest, of length 1
    float length;
    vec3 tip, before, at;  // in the world
    quat turn;
  };
  struct Capsule {
    Ref<GameObject> from, to;
    float radius;
    vec3 a, b;
  };
  void AddChain(const Ref<GameObject>& object, int above);
  void Swing(bool isNew);
  vec3 KeptOff(vec3 tip, const vec3& root, float length) const;

  Ref<GameObject> head_;
  std::vector<Joint> joints_;
  std::vector<Capsule> capsules_;
};
}  // namespace Live
