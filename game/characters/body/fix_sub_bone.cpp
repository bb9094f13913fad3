#include "game/characters/body/fix_sub_bone.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/rotation.h"

namespace Live {
REGISTER(FixSubBone)

static const quat kNone(1, 0, 0, 0);

void FixSubBone::Attach(const GameObject& body) {
  size_t count = 0;
  for (const char* const side : {"Left", "Right"}) {
    const auto find = [&](const char* bone) { return body.GetBelow(std::string(side) + bone); };
    const Ref<GameObject> foreArm = find("_Fore_Arm"), hand = find("_Hand");
    const vec3 way = foreArm && hand ? Normal(foreArm->localPosition + hand->localPosition) : vec3(0);
    epaulettes_[count / kJoints] = find("_Epaulette");
    joints_[count++] = {find("_Arm"), find("_Arm_Auxiliary"), way};
    joints_[count++] = {foreArm, find("_Fore_Arm_Auxiliary")};
    joints_[count++] = {hand, find("_Hand_Auxiliary")};
  }
}

// The rotation without what turns about the arm itself.
static quat Swing(const quat& turn, const vec3& way) {
  const vec3 about = way * glm::dot(vec3(turn.x, turn.y, turn.z), way);
  const quat twist(turn.w, about.x, about.y, about.z);
  const float size = glm::length(twist);
  return size < 0.001f ? turn : turn * glm::conjugate(twist / size);
}

// How an epaulette turns about its end near the neck, so that the sleeve stays below it.
static quat Lifted(const vec3& arm, const vec3& armAtRest) {
  constexpr float touches = -0.47f, share = 0.45f;  // radians: the slope of an arm that touches it
  const float slope = std::asin(Clamp(arm.y, -1, 1)), forward = arm.z * arm.z;
  const float lift = std::max(slope - touches, 0.0f) * share * (1 - forward);
  const vec3 outwards(armAtRest.x < 0 ? -1 : 1, 0, 0);
  return FromTo(outwards, outwards * std::cos(lift) + vec3(0, std::sin(lift), 0));
}

void FixSubBone::LateUpdate() {
  for (size_t side = 0; side < epaulettes_.size(); ++side) {
    const auto& [arm, auxiliary, way] = joints_[side * kJoints];
    if (epaulettes_[side] && arm) epaulettes_[side]->SetLocalRotation(Lifted(arm->LocalRotation() * way, way));
  }
  for (const auto& [bone, auxiliary, way] : joints_) {
    if (!bone || !auxiliary) continue;
    const quat turn = bone->LocalRotation();
    quat half = Slerp(kNone, turn, 0.5f);
    if (way != vec3(0)) {
      // The top of the shoulder hardly follows an arm that hangs down.
      const float raised = (turn * way).y - way.y, share = Lerp(0.1f, 0.5f, Clamp((raised + 0.25f) / 0.4f, 0.0f, 1.0f));
      half = Slerp(kNone, Swing(turn, way), share);
    }
    auxiliary->SetLocalRotation(glm::conjugate(turn) * half);
  }
}
}  // namespace Live
