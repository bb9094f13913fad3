#include "game/characters/physics/hair.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace Live {
// For steps of 1/60 s.
static constexpr float kLoss = 0.17f, kPull = 0.13f, kWeight = 0.00125f, kDistance = 0.015f;
static constexpr int kStepsToRest = 90;

void Hair::AddChain(const Ref<GameObject>& object, int above) {
  const std::vector<Ref<GameObject>> next = object->Children();
  if (next.empty()) return;  // the last joint is only a tip
  const vec3 toTip = next[0]->localPosition;
  joints_.push_back({.object = object,
                     .above = above,
                     .root = object->localPosition,
                     .way = Normal(toTip),
                     .length = glm::length(toTip)});
  AddChain(next[0], int(joints_.size()) - 1);
}

void Hair::Find(const GameObject& body) {
  head_ = body.GetBelow("Head");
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

vec3 Hair::KeptOff(vec3 tip, const vec3& root, float length) const {
  for (int round = 0; round < 2; ++round)
    for (const Capsule& capsule : capsules_) {
      const vec3 along = capsule.b - capsule.a;
      const float square = glm::dot(along, along);
      const vec3 nearest = capsule.a + along * (square > 0 ? Clamp01(glm::dot(tip - capsule.a, along) / square) : 0);
      const vec3 away = tip - nearest;
      const float distance = glm::length(away), least = capsule.radius + kDistance;
      if (distance >= least || distance < 1e-5f) continue;
      tip = nearest + away * (least / distance);
      tip = root + Normal(tip - root) * length;
    }
  return tip;
}

void Hair::Swing(bool isNew) {
  const vec3 headAt = head_->Position();
  const quat headTurn = head_->Rotation();
  for (Joint& joint : joints_) {
    const bool grows = joint.above < 0;
    const quat turn = grows ? headTurn : joints_[size_t(joint.above)].turn;
    joint.at = (grows ? headAt : joints_[size_t(joint.above)].at) + turn * joint.root;
    const vec3 rest = turn * joint.way;
    if (isNew) joint.tip = joint.before = joint.at + rest * joint.length;

    vec3 tip = joint.tip + (joint.tip - joint.before) * (1 - kLoss) + rest * (kPull * joint.length);
    tip.y -= kWeight;
    tip = KeptOff(joint.at + Normal(tip - joint.at) * joint.length, joint.at, joint.length);
    joint.before = joint.tip;
    joint.tip = tip;
    joint.turn = glm::normalize(FromTo(rest, tip - joint.at) * turn);
  }
}

void Hair::Step(bool isNew) {
  for (Capsule& capsule : capsules_) {
    capsule.a = capsule.from->Position();
    capsule.b = capsule.to->Position();
    if (capsule.from == capsule.to) capsule.a = capsule.b = capsule.from->PointToWorld({0, 0.12f, 0});
  }
  Swing(isNew);
  for (int i = 0; isNew && i < kStepsToRest; ++i) Swing(false);
  for (const Joint& joint : joints_) {
    const quat above = joint.above < 0 ? head_->Rotation() : joints_[size_t(joint.above)].turn;
    joint.object->SetLocalRotation(glm::conjugate(above) * joint.turn);
  }
}
}  // namespace Live
