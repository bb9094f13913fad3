/*
 * Tests the solver of a limb, a helper bone and the controllers on whole dancers. The first two
 * build small skeletons by hand; the others load two dancers of different size through the manager
 * and stop their animators, so that differences between frames come from the IK and not from the
 * motion. Keys go in through ExecuteIK, frames are stepped, and the bones' world places are
 * compared.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>

#include "game/characters/body/fix_sub_bone.h"
#include "game/characters/character_manager.h"
#include "game/characters/ik/ik_controller.h"
#include "game/characters/ik/ik_event.h"
#include "testing/frames.h"
#include "testing/served_files.h"

using namespace Live;

namespace {
TEST(Limb, ReachesAPointAndKeepsItsLengths) {
  const Ref<GameObject> upper = GameObject::Make("Arm"), lower = GameObject::Make("Fore_Arm", upper),
                        end = GameObject::Make("Hand", lower);
  lower->localPosition = {0.2f, 0, 0.01f};
  end->localPosition = {0.2f, 0, -0.01f};
  end->SetLocalAngles({10, 20, 30});
  const Limb arm{upper, lower, end};
  const quat rotation = end->Rotation();
  const vec3 above(0, 1, 0);
  for (const vec3& point : {vec3(0.1f, -0.2f, 0.1f), vec3(0, 0, 0.3f), vec3(-0.2f, 0.1f, 0)}) {
    arm.Reach(point, &above);
    EXPECT_LT(glm::distance(end->Position(), point), 0.001f);
    // Half of point.y is the height of the middle between shoulder and target, since the shoulder
    // is at the origin.
    EXPECT_GT(lower->Position().y, point.y / 2) << "the elbow points up";
    EXPECT_NEAR(glm::distance(upper->Position(), lower->Position()), glm::length(lower->localPosition), 0.0001f);
    // The absolute value counts, because a quaternion and its negative are the same rotation.
    EXPECT_NEAR(std::abs(glm::dot(end->Rotation(), rotation)), 1, 0.0001f);
  }
  // 5 is far out of reach, so the arm stops at 0.999 of its 0.4005.
  arm.Reach({0, 5, 0});
  EXPECT_NEAR(end->Position().y, 0.4f, 0.002f) << "too far away";
  // A goal in the shoulder itself has no direction; Reach returns early and must not leave NaN.
  arm.Reach(vec3(0));
  EXPECT_TRUE(std::isfinite(end->Position().x));
  upper->DestroyNow();
}

TEST(FixSubBone, AnEpauletteGivesWayToARaisedArm) {
  const Ref<GameObject> body = GameObject::Make("Body");
  std::vector<std::pair<Ref<GameObject>, float>> arms;
  for (const float side : {-1.0f, 1.0f}) {
    const std::string name = side < 0 ? "Left" : "Right";
    GameObject::Make(name + "_Epaulette", body);
    const Ref<GameObject> arm = GameObject::Make(name + "_Arm", body),
                          foreArm = GameObject::Make(name + "_Fore_Arm", arm);
    // Hanging obliquely: the turn by 90 degrees below takes the elbow from 0.13 out and 0.12 down
    // to 0.12 out and 0.13 up.
    foreArm->localPosition = {side * 0.13f, -0.12f, 0};
    GameObject::Make(name + "_Hand", foreArm)->localPosition = foreArm->localPosition;
    arms.emplace_back(arm, side);
  }
  const Ref<FixSubBone> bones = body->Add<FixSubBone>();
  bones->Attach(*body);
  for (const auto& [arm, side] : arms) {
    const Ref<GameObject> epaulette = body->Child(side < 0 ? "Left_Epaulette" : "Right_Epaulette");
    const auto height = [&] { return epaulette->PointToWorld({side * 0.1f, 0, 0}).y; };
    bones->LateUpdate();
    EXPECT_NEAR(height(), 0, 0.001f);
    arm->SetLocalAngles({0, 0, side * 90});
    bones->LateUpdate();
    EXPECT_GT(height(), 0.04f);
  }
  body->DestroyNow();
}

// Two dancers of different sizes.
class IKTest : public testing::Test {
 protected:
  IKTest() {
    int ready = 0;
    for (const int person : {2, 3})
      manager->SetupHomeCharacter(person, person * 100000 + 2, {person == 3 ? 0.4f : 0, 0, 0}, vec3(0),
                                  [&] { ++ready; });
    EXPECT_TRUE(StepUntil([&] { return ready == 2; }));
    for (const int person : {2, 3}) {  // one may have been ready before the other, and be further in her motion
      const Ref<Animator> animator = manager->GetCharacterUnit(person)->bodyAnimator;
      animator->PlayFrom("stand", 0);
      animator->speed = 0;
    }
    StepFrames(2);
  }
  ~IKTest() override {
    root_->DestroyNow();
    World::Step();
  }
  // Declared before the manager, so it is there first and goes last.
  const ServedFiles files_;
  Ref<GameObject> root_ = Copy(BuiltIn<GameObject>("singleton/render_system")->Child("CharacterManager"));
  Ref<CharacterManager> manager = root_->Get<CharacterManager>();
};

TEST_F(IKTest, SmallAndTallStandOnTheSamePlaces) {
  // In each dancer's own space, as they stand 0.4 apart.
  const auto places = [&](int person) {
    const Ref<CharacterUnit> unit = manager->GetCharacterUnit(person);
    std::vector<vec3> all;
    for (const char* bone : {"Left_Foot", "Right_Foot", "Hips"})
      all.push_back(unit->Object()->PointToLocal(unit->Bone(bone)->Position()));
    return all;
  };
  const std::vector<vec3> small = places(2), tall = places(3);
  for (size_t i = 0; i < small.size(); ++i) {
    EXPECT_NEAR(small[i].x, tall[i].x, 0.001f);
    EXPECT_NEAR(small[i].z, tall[i].z, 0.001f);
  }
  // Index 2 is the hips. Their height grows with the body, unlike x and z.
  EXPECT_GT(tall[2].y, small[2].y + 0.03f);
}

TEST_F(IKTest, AHandReachesForAShoulderAndLetsGo) {
  const Ref<CharacterUnit> small = manager->GetCharacterUnit(2), tall = manager->GetCharacterUnit(3);
  const Ref<GameObject> hand = small->Bone("Right_Hand"), shoulder = tall->Bone("LeftShoulderJoint");
  const auto away = [&] { return glm::distance(hand->Position(), shoulder->Position()); };
  const float before = away();
  const vec3 inMotion = hand->Position();
  IKEvent event;
  // Keys name slots, not persons.
  event.ikOriginCharacter = small->GetUnitPositionIndex();
  event.ikTargetCharacter = tall->GetUnitPositionIndex();
  event.ikOriginType = IKController::RightHand;
  event.ikTargetType = IKController::LeftShoulder;
  event.ikFadeTime = 0.5f;
  ExecuteIK(*manager, event);
  StepSeconds(1);
  EXPECT_LT(away(), 0.25f);
  // Also compared with the start, so that a hand that was near already does not pass.
  EXPECT_LT(away(), before - 0.2f);
  // One step after each key the weight must still be up. The loop ends with the left shoulder,
  // which away() measures.
  for (const auto shoulder : {IKController::RightShoulder, IKController::LeftShoulder}) {
    event.ikTargetType = shoulder;
    ExecuteIK(*manager, event);
    World::Step();
    EXPECT_GT(glm::distance(hand->Position(), inMotion), 0.1f) << "it goes from one shoulder to the other";
  }

  const Ref<GameObject> arm = small->Bone("Right_Arm"), elbow = small->Bone("Right_Fore_Arm");
  const auto turn = [](const Ref<GameObject>& bone) { return glm::degrees(glm::angle(bone->LocalRotation())); };
  EXPECT_GT(turn(elbow), 10);
  EXPECT_NEAR(turn(small->Bone("Right_Fore_Arm_Auxiliary")), turn(elbow) / 2, 1) << "the sleeve stays round";
  // Where the elbow points, seen from the shoulder.
  event.ikIsExecuteChangeModifierType = true;
  // Sends the same key with another bend, checks that the hand stays and returns the way from
  // shoulder to elbow.
  const auto bend = [&](IKController::BendModifier kind) {
    event.ikModifierType = kind;
    ExecuteIK(*manager, event);
    StepFrames(20);
    EXPECT_LT(away(), 0.25f);
    return elbow->Position() - arm->Position();
  };
  const vec3 asInMotion = bend(IKController::AsInMotion);
  // Far above the waist: AsInMotion must ignore it and ToBendGoal must lift the elbow.
  small->Bone("RightBendGoal")->localPosition = {0, 3, 0};
  EXPECT_LT(glm::distance(bend(IKController::AsInMotion), asInMotion), 0.002f);
  EXPECT_GT(bend(IKController::ToBendGoal).y, asInMotion.y + 0.05f);
  // Natural points mostly down, WithChest along the chest's negative z.
  EXPECT_LT(bend(IKController::Natural).y, bend(IKController::WithChest).y);

  event.ikFadeState = true;
  ExecuteIK(*manager, event);
  StepSeconds(1);
  // The motion stands still, so letting go brings back the first distance.
  EXPECT_NEAR(away(), before, 0.05f);
  // Nobody stands in slot 9; both functions must cope with null controllers.
  event.ikOriginCharacter = event.ikTargetCharacter = 9;
  ExecuteIK(*manager, event);
  ExecuteNeckIK(*manager, event);
}
}  // namespace
