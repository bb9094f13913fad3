#include "game/characters/physics/hair.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/frame.h"

namespace Live {
// These values belong to steps of 1/60 s.
static constexpr float kDamping = 0.17f, kStiffness = 0.13f, kGravity = 0.00125f, kMargin = 0.015f;
static constexpr int kStepsToRest = 90;

void Hair::AddChain(const Ref<GameObject>& object, int parent) {
  const std::vector<Ref<GameObject>> next = object->Children();
  if (next.empty()) return;  // the last joint is only a tip
  const vec3 toTip = next[0]->localPosition;
  joints_.push_back({.object = object,
                     .parent = parent,
                     .root = object->localPosition,
                     .direction = Normal(toTip),
                     .length = glm::length(toTip)});
  AddChain(next[0], int(joints_.size()) - 1);
}

void Hair::Attach(const GameObject& head, const GameObject& body) {
  head_ = head.GetBelow("Head");
  for (const Ref<GameObject>& child : head_->Children())
    if (child->name.starts_with("Hair")) AddChain(child, -1);
  for (const auto& [from, to, radius] :
       std::initializer_list<std::tuple<const char*, const char*, float>>{{"Left_Arm", "Left_Fore_Arm", 0.045f},
                                                                          {"Right_Arm", "Right_Fore_Arm", 0.045f},
                                                                          {"Left_Fore_Arm", "Left_Hand", 0.036f},
                                                                          {"Right_Fore_Arm", "Right_Hand", 0.036f},
                                                                          {"Left_Shoulder", "Right_Shoulder", 0.062f},
                                                                          {"Spine", "Spine2", 0.085f},
                                                                          {"Head", "Head", 0.112f}})
    capsules_.push_back({body.GetBelow(from), body.GetBelow(to), radius, {}, {}});
}

vec3 Hair::PushOut(vec3 tip, const vec3& root, float length) const {
  for (int round = 0; round < 2; ++round)
    for (const Capsule& capsule : capsules_) {
      const vec3 along = capsule.b - capsule.a;
      const float square = glm::dot(along, along);
      const vec3 nearest = capsule.a + along * (square > 0 ? Clamp01(glm::dot(tip - capsule.a, along) / square) : 0);
      const vec3 away = tip - nearest;
      const float distance = glm::length(away), least = capsule.radius + kMargin;
      if (distance >= least || distance < 1e-5f) continue;
      tip = nearest + away * (least / distance);
      tip = root + Normal(tip - root) * length;
    }
  return tip;
}

void Hair::Simulate(bool startsAtRest) {
  const vec3 headPosition = head_->Position();
  const quat headRotation = head_->Rotation();
  for (Joint& joint : joints_) {
    const Joint* const parent = joint.parent < 0 ? nullptr : &joints_[size_t(joint.parent)];
    const quat rotation = parent ? parent->rotation : headRotation;
    joint.position = (parent ? parent->position : headPosition) + rotation * joint.root;
    const vec3 rest = rotation * joint.direction;
    if (startsAtRest) joint.tip = joint.lastTip = joint.position + rest * joint.length;

    vec3 tip = joint.tip + (joint.tip - joint.lastTip) * (1 - kDamping) + rest * (kStiffness * joint.length);
    tip.y -= kGravity;
    tip = PushOut(joint.position + Normal(tip - joint.position) * joint.length, joint.position, joint.length);
    joint.lastTip = joint.tip;
    joint.tip = tip;
    joint.rotation = glm::normalize(FromTo(rest, tip - joint.position) * rotation);
  }
}

void Hair::Update(bool hasJumped) {
  for (Capsule& capsule : capsules_) {
    capsule.a = capsule.from->Position();
    capsule.b = capsule.to->Position();
    if (capsule.from == capsule.to) capsule.a = capsule.b = capsule.from->PointToWorld({0, 0.12f, 0});
  }
  Simulate(hasJumped);
  const int steps = hasJumped ? kStepsToRest : 60 / Now.rate - 1;
  for (int i = 0; i < steps; ++i) Simulate(false);
  for (const Joint& joint : joints_) {
    const quat parent = joint.parent < 0 ? head_->Rotation() : joints_[size_t(joint.parent)].rotation;
    joint.object->SetLocalRotation(glm::conjugate(parent) * joint.rotation);
  }
}
}  // namespace Live
