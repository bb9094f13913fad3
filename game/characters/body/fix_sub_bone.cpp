#include "game/characters/body/fix_sub_bone.h"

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
    joints_[count++] = {find("_Arm"), find("_Arm_Auxiliary"), way};
    joints_[count++] = {foreArm, find("_Fore_Arm_Auxiliary")};
  }
}

// The rotation without what turns about the arm itself.
static quat Swing(const quat& turn, const vec3& way) {
  const vec3 about = way * glm::dot(vec3(turn.x, turn.y, turn.z), way);
  const quat twist(turn.w, about.x, about.y, about.z);
  const float size = glm::length(twist);
  return size < 0.001f ? turn : turn * glm::conjugate(twist / size);
}

void FixSubBone::LateUpdate() {
  for (const auto& [bone, auxiliary, way] : joints_) {
    if (!bone || !auxiliary) continue;
    const quat turn = bone->LocalRotation();
    quat half = Slerp(kNone, turn, 0.5f);
    if (way != vec3(0)) {
      // An arm that hangs down leaves the epaulette where it is.
      const float raised = (turn * way).y - way.y, share = Lerp(0.1f, 0.5f, Clamp((raised + 0.25f) / 0.4f, 0.0f, 1.0f));
      half = Slerp(kNone, Swing(turn, way), share);
    }
    auxiliary->SetLocalRotation(glm::conjugate(turn) * half);
  }
}
}  // namespace Live
