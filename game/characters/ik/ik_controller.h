// Puts hands and feet where they belong. The dances are made for one size, so taller and smaller dancers step on the
// same places with longer and shorter legs. Hands can reach for another dancer or a microphone.
#pragma once

#include "engine/tween.h"
#include "game/characters/ik/limb.h"
#include "game/frame_order.h"

namespace Live {
class LookAt;

class IKController : public Component {
  FIELDS_OF(IKController, Component)

 public:
  static constexpr int frameOrder = FrameOrder::bones - 3;  // after the motion of the body
  enum IKOriginType { LeftHand, RightHand, BothHand };
  enum IKTargetType { LeftShoulder, RightShoulder, BothShoulder, Mic };
  enum LookAtTargetType { AtHead, AtLeftShoulder, AtRightShoulder };
  // What an elbow follows while the hand reaches: the motion, the turn of the hand, the chest, or its bend goal.
  // Natural elbows hang down and outwards.
  enum BendModifier { AsInMotion, WithHand, WithChest, Natural, ToBendGoal };

  void Attach(GameObject& body, Ref<LookAt> lookAt);
  bool disable = false;  // hands and feet only follow the motion

  // The hands reach for their place in the motion, or for somebody's shoulders or microphone. The offsets are added to
  // the place of the microphone. Weight 0 lets go again.
  void SetGoalToOwnBodyParts(IKOriginType hands, float endWeight, float duration);
  void SetGoalToYourBodyParts(IKOriginType hands, const IKController& target, IKTargetType part, float endWeight,
                              float duration, const vec3& leftOffset = vec3(0), const vec3& rightOffset = vec3(0));
  void SetLookAtTarget(const IKController& target, LookAtTargetType part, float endWeight, float duration);
  void ClearWeight();
  void LetGo();  // removes the changes of a song: head and hands follow the motion again, at once

  // Weight 0: as in the motion. The bend goals are relative to the waist.
  void ChangeBendGoalTarget(BendModifier bend, IKOriginType arms);
  void ChangeModifierWeight(float endValue, float duration, IKOriginType arms, int ease);
  void ChangeBendGoalLocalPosition(const vec3& position, float duration, IKOriginType arms, int ease);
  // The places on her shoulders for which others reach.
  void ChangeShoulderLocalPosition(const vec3& difference, float duration, IKTargetType shoulders, int ease);
  void ChangeShoulderLocalRotation(const vec3& angles, float duration, IKTargetType shoulders, int ease);
  void InitializeShoulderTransform();

  Ref<GameObject> micStand;  // where her microphone is

  void LateUpdate() override;
  void AfterSolveForIKHandGoal();  // called when everybody has moved, so that nobody reaches for where somebody was

 private:
  struct Arm {
    Limb limb;
    Ref<GameObject> bendGoal, shoulder;
    vec3 bendGoalAtFirst{0};
    // What keys change.
    Ref<GameObject> goal;
    vec3 offset{0}, goalPosition{0};
    quat goalRotation{};
    bool isOwn = false;
    BendModifier bend = AsInMotion;
    float weight = 0, bendWeight = 1;
    Tween weightTween, bendTween, bendGoalTween, shoulderTween, shoulderTurn;

    void FindGoal();  // where it is now
  };
  void ForArms(int which, const std::function<void(Arm& arm, bool isRight)>& call);
  vec3 BendOf(const Arm& arm, bool isRight) const;
  void Reach(Arm& arm, bool isRight);
  void PlaceFeet();

  Ref<GameObject> body_, hips_, head_, chest_;
  float pelvisDown_ = 0;  // metres, so that knees are never quite straight
  Ref<LookAt> lookAt_;
  Arm arms_[2];  // left, right
  Limb legs_[2];
};
}  // namespace Live
