#include "game/stage/stage_effect_animators.h"

#include <cmath>

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/world.h"
#include "game/stage/stage_events.h"

using namespace Live;

namespace {
AnimatorEvent Event(StageEffectAnimatorController::AnimatorExecuteType type, const char* state = "") {
  AnimatorEvent event;
  event.stageEffectExecuteType = int(type);
  event.stageEffectExecuteParamName = state;
  event.stageEffectAnimatorSpeed = 2;
  return event;
}

TEST(StageEffectAnimatorController, KeepsTheTimeOfTheSongAndIsHiddenWhenItBeginsAnew) {
  using enum StageEffectAnimatorController::AnimatorExecuteType;
  const Ref<GameObject> lasers = Copy(BuiltIn<GameObject>("stages/lasers/lazer001"));
  StageEffectAnimatorController controller(lasers);
  controller.Execute(Event(SetActive), 10);
  ASSERT_TRUE(lasers->IsActive());
  controller.Execute(Event(SetAnimatorSpeed), 10);
  controller.Execute(Event(Play, "staff"), 10);
  const Ref<Animator> animator = lasers->Get<Animator>();
  for (const double seconds : {10.5, 13.0, 11.0}) {
    controller.OnUpdate(seconds);
    const double next = seconds + Now.delta;  // the animator poses the next frame
    EXPECT_NEAR(animator->Time(), (next - 10) * 2, 0.001) << seconds;
    EXPECT_EQ(animator->State(), Id("staff"));
  }
  // Half of the state's length passes until the fade is over. Only then a jump is noticed.
  AnimatorEvent fade = Event(CrossFade, "fan");
  fade.stageEffectDuration = 0.5f;
  controller.Execute(fade, 20);
  const float length = animator->controller->FindClip("fan")->length;
  ASSERT_GT(length, 2);
  for (const bool isOver : {false, true}) {
    const double seconds = 20 + length * (isOver ? 0.6 : 0.4);
    controller.OnUpdate(seconds);
    EXPECT_EQ(std::abs(animator->Time() - (seconds - 20) * 2) < 0.1, isOver);
  }
  controller.Begin();
  EXPECT_FALSE(lasers->IsActive());
  lasers->DestroyNow();
  World::Step();
}
}  // namespace
