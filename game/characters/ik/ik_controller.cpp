/*
 * Corrects a moved skeleton each frame: LateUpdate first sets hips and feet, then draws the hands
 * towards their goals by their weights. Keys merely store goals and start tweens; the frame update
 * reads what these have reached. A goal on another dancer is sampled by FindGoal after everybody
 * has moved, so LateUpdate works with the place stored last. Attach must run before the setters,
 * because it makes the shoulder joints and bend goals they move.
 */
#include "game/characters/ik/ik_controller.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/cached_places.h"
#include "game/characters/body/look_at.h"

namespace Live {
REGISTER(IKController)

static const vec3 kShoulders[] = {{-0.1f, 0.12f, -0.1f}, {0.1f, 0.12f, -0.1f}};

void IKController::Attach(GameObject& body, Ref<LookAt> lookAt) {
  body_ = &body;
  lookAt_ = lookAt;
  hips_ = body.GetBelow("Hips");
  head_ = body.GetBelow("Head");
  chest_ = body.GetBelow("Spine2");
  if (hips_) pelvisDown_ = 0.025f * body.PointToLocal(hips_->Position()).y;
  for (const int i : {0, 1}) {
    const std::string side = i ? "Right_" : "Left_";
    const auto bone = [&](const char* name) { return body.GetBelow(side + name); };
    legs_[i] = {bone("Up_Leg"), bone("Leg"), bone("Foot")};
    arms_[i] = {.limb = {bone("Arm"), bone("Fore_Arm"), bone("Hand")}};
    arms_[i].shoulder = GameObject::Make(i ? "RightShoulderJoint" : "LeftShoulderJoint", chest_);
    arms_[i].bendGoal = GameObject::Make(i ? "RightBendGoal" : "LeftBendGoal", body.GetBelow("Spine"));
    // Set in world space, 0.1 below the elbow; the local place that results is kept, and LetGo
    // returns to it.
    if (arms_[i].limb) arms_[i].bendGoal->SetPosition(arms_[i].limb.lower->Position() - vec3(0, 0.1f, 0));
    arms_[i].bendGoalAtFirst = arms_[i].bendGoal->localPosition;
  }
  InitializeShoulderTransform();
}

// ---- the targets of the hands

void IKController::ForArms(int which, const std::function<void(Arm& arm, bool isRight)>& call) {
  // IKOriginType and IKTargetType share these numbers, so both can be passed; Mic, which is 3,
  // calls nothing.
  constexpr int left = 0, right = 1, both = 2;
  if (which == left || which == both) call(arms_[0], false);
  if (which == right || which == both) call(arms_[1], true);
}

void IKController::SetGoalToOwnBodyParts(IKOriginType hands, float endWeight, float duration) {
  ForArms(hands, [&](Arm& arm, bool) {
    arm.isOwn = true;
    arm.weightTween.Stop();
    arm.weightTween = Animate(this, arm.weight, endWeight, duration);
  });
}

void IKController::SetGoalToYourBodyParts(IKOriginType hands, const IKController& target, IKTargetType part,
                                          float endWeight, float duration, const vec3& leftOffset,
                                          const vec3& rightOffset) {
  // Without a stand the arms keep their former goal and weight.
  if (part == Mic && !target.micStand) return;
  // For BothShoulder the hands argument is ignored: left reaches for left and right for right. For
  // one shoulder, both hands may share it.
  ForArms(part == BothShoulder ? BothHand : hands, [&](Arm& arm, bool isRight) {
    const bool isRightShoulder = part == BothShoulder ? isRight : part == RightShoulder;
    arm.isOwn = false;
    arm.goal = part == Mic ? target.micStand : target.arms_[isRightShoulder].shoulder;
    arm.offset = part != Mic ? vec3(0) : isRight ? rightOffset : leftOffset;
    // Found at once, or the next LateUpdate would reach for the place stored before, at first the
    // world's origin.
    arm.FindGoal();
    if (part == BothShoulder) return;  // another key moves the hands
    arm.weightTween.Stop();
    arm.weightTween = Animate(this, arm.weight, endWeight, duration);
  });
}

void IKController::SetLookAtTarget(const IKController& target, LookAtTargetType part, float endWeight, float duration) {
  const bool isHead = part == AtHead;
  lookAt_->Follow(isHead ? target.head_ : target.arms_[part == AtRightShoulder].shoulder,
                  isHead ? EyeController::betweenEyes : vec3(0), endWeight, duration);
}

// LateUpdate calls this in each disabled frame, so weights that keys start meanwhile are dropped,
// and after enabling a new key has to raise them.
void IKController::ClearWeight() {
  for (Arm& arm : arms_) {
    arm.weightTween.Stop();
    arm.weight = 0;
  }
}

void IKController::LetGo() {
  disable = false;
  lookAt_->Follow(nullptr, vec3(0), 0, 0);
  // Before the loop, whose assignment replaces the shoulder tweens and with them the means to stop
  // them.
  InitializeShoulderTransform();
  for (Arm& arm : arms_) {
    for (Tween* tween : {&arm.weightTween, &arm.bendTween, &arm.bendGoalTween}) tween->Stop();
    arm = {
        .limb = arm.limb, .bendGoal = arm.bendGoal, .shoulder = arm.shoulder, .bendGoalAtFirst = arm.bendGoalAtFirst};
    arm.bendGoal->localPosition = arm.bendGoalAtFirst;
  }
}

// ---- elbows and shoulders

void IKController::ChangeBendGoalTarget(BendModifier bend, IKOriginType arms) {
  ForArms(arms, [&](Arm& arm, bool) { arm.bend = bend; });
}
void IKController::ChangeModifierWeight(float endValue, float duration, IKOriginType arms, int ease) {
  ForArms(arms, [&](Arm& arm, bool) {
    arm.bendTween.Stop();
    arm.bendTween = Animate(this, arm.bendWeight, endValue, duration, EaseOf(ease));
  });
}
void IKController::ChangeBendGoalLocalPosition(const vec3& position, float duration, IKOriginType arms, int ease) {
  ForArms(arms, [&](Arm& arm, bool) {
    arm.bendGoalTween.Stop();
    arm.bendGoalTween = Animate(arm.bendGoal, arm.bendGoal->localPosition, position, duration, EaseOf(ease));
  });
}
void IKController::ChangeShoulderLocalPosition(const vec3& difference, float duration, IKTargetType shoulders,
                                               int ease) {
  ForArms(shoulders, [&](Arm& arm, bool) {
    // The difference is added to the present place, so two finished keys of 0.1 move the joint by
    // 0.2 until InitializeShoulderTransform puts it back.
    vec3& position = arm.shoulder->localPosition;
    arm.shoulderTween.Stop();
    arm.shoulderTween = Animate(arm.shoulder, position, position + difference, duration, EaseOf(ease));
  });
}
void IKController::ChangeShoulderLocalRotation(const vec3& angles, float duration, IKTargetType shoulders, int ease) {
  ForArms(shoulders, [&](Arm& arm, bool) {
    arm.shoulderTurn.Stop();
    arm.shoulderTurn = Turn(arm.shoulder, angles, duration, EaseOf(ease));
  });
}
void IKController::InitializeShoulderTransform() {
  for (const int i : {0, 1}) {
    if (!arms_[i].shoulder) continue;
    arms_[i].shoulderTween.Stop();
    arms_[i].shoulderTurn.Stop();
    arms_[i].shoulder->localPosition = kShoulders[i];
    arms_[i].shoulder->SetLocalAngles(vec3(0));
  }
}

// ---- each frame

// The places of hips and feet on the floor are those of the motion. Legs that are too short for a wide step go deeper.
void IKController::PlaceFeet() {
  if (!hips_ || !legs_[0] || !legs_[1]) return;
  const float scale = body_->localScale.y;
  const mat4 toBody = glm::inverse(body_->ToWorld()), toWorld = body_->Parent()->ToWorld();
  // Scales the height alone and leaves out the body's own transform: with a scale of 1.1 a foot at
  // x 0.3 and y 0.1 in the body goes to 0.3 and 0.11 in its parent's space.
  const auto wanted = [&](const Ref<GameObject>& bone) {
    const vec3 place = toBody * vec4(bone->Position(), 1);
    return vec3(toWorld * vec4(place.x, place.y * scale, place.z, 1));
  };
  // Hips and feet are read before the hips move, because the feet hang below them and would be
  // carried along.
  const vec3 hips = wanted(hips_), feet[] = {wanted(legs_[0].end), wanted(legs_[1].end)};
  hips_->SetPosition(hips);
  float down = pelvisDown_ * scale;
  for (const int i : {0, 1}) {
    const CachedPlaces cached;
    const vec3 hip = legs_[i].upper->Position(), knee = legs_[i].lower->Position(), foot = legs_[i].end->Position();
    const float length = glm::distance(hip, knee) + glm::distance(knee, foot);
    // A leg of 0.9 reaches 0.8982, so a foot 0.95 away from its hip lowers the hips by 0.0518. The
    // larger need of the two legs wins.
    down = std::max(down, glm::distance(hip, feet[i]) - 0.998f * length);
  }
  if (down != 0) hips_->SetPosition({hips.x, hips.y - down, hips.z});
  for (const int i : {0, 1}) legs_[i].Reach(feet[i]);
}

// The direction from the shoulder to the elbow.
vec3 IKController::BendOf(const Arm& arm, bool isRight) const {
  const auto& [upper, lower, end] = arm.limb;
  switch (arm.bend) {
    // The turn that still separates the hand from its goal is applied to the upper arm as well.
    case WithHand: return arm.goalRotation * glm::conjugate(end->Rotation()) * (lower->Position() - upper->Position());
    case WithChest: return chest_->VectorToWorld({0, 0, -1});
    case Natural: return chest_->VectorToWorld({isRight ? 0.5f : -0.5f, -1, -0.4f});
    case ToBendGoal: return arm.bendGoal->Position() - upper->Position();
    case AsInMotion: break;
  }
  return lower->Position() - upper->Position();
}

void IKController::Reach(Arm& arm, bool isRight) {
  if (arm.weight <= 0 || !arm.limb) return;
  const GameObject& hand = *arm.limb.end;
  // The hand's place in the body is taken over into the parent's space, which drops the body's
  // scale: a hand 1.1 above the body's origin at scale 1.1 aims for 1 above the parent's.
  if (arm.isOwn) {
    arm.goalPosition = body_->Parent()->PointToWorld(body_->PointToLocal(hand.Position()));
    arm.goalRotation = hand.Rotation();
  } else if (!arm.goal) {
    return;
  }
  const quat rotation = Slerp(hand.Rotation(), arm.goalRotation, arm.weight);
  const vec3 elbow = arm.limb.upper->Position() + BendOf(arm, isRight);
  arm.limb.Reach(Lerp(hand.Position(), arm.goalPosition, arm.weight), arm.bend == AsInMotion ? nullptr : &elbow,
                 arm.bendWeight);
  // After the limb, because Limb::Reach gives the end its former rotation back.
  arm.limb.end->SetRotation(rotation);
}

void IKController::LateUpdate() {
  if (!body_) return;
  if (disable) return ClearWeight();
  PlaceFeet();
  for (const int i : {0, 1}) Reach(arms_[i], i == 1);
}

void IKController::Arm::FindGoal() {
  if (isOwn || !goal) return;
  goalPosition = goal->PointToWorld(offset);
  goalRotation = goal->Rotation();
}
void IKController::AfterSolveForIKHandGoal() {
  for (Arm& arm : arms_) arm.FindGoal();
}
}  // namespace Live
