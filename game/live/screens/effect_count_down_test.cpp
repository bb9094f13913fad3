#include "game/live/screens/effect_count_down.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "engine/world.h"
#include "game/sound/sound_system.h"
#include "testing/frames.h"

using namespace Live;
using namespace Live::InGame;

TEST(EffectCountDown, BeginsAgainWithASoundWhenThePlayerReturns) {
  Screen::Open();
  const FrameRate rate(60);
  const auto countDown = Copy(BuiltIn<EffectCountDown>("live/count_down"));
  const Ref<Component> live = GameObject::Make("Live")->Add<Canvas>();
  const TaskHandle counting = live->StartTask(countDown->Play());
  const auto isHeard = [] { return !World::FindAll<SoundSourceCue>().empty(); };
  World::Step();
  EXPECT_TRUE(isHeard());
  StepSeconds(0.9);
  EXPECT_FALSE(isHeard()) << "a beat is short";
  countDown->OnApplicationFocus(false);
  StepSeconds(2);
  EXPECT_FALSE(isHeard() || counting.IsOver()) << "it waits";
  countDown->OnApplicationFocus(true);
  World::Step();
  EXPECT_TRUE(isHeard());
  StepSeconds(2.9);
  EXPECT_FALSE(counting.IsOver());
  StepSeconds(0.2);
  EXPECT_TRUE(counting.IsOver());
  for (const Ref<GameObject>& made : {countDown->Object(), live->Object()}) made->Destroy();
  SoundSystem::RemoveInstance();
  World::Step();
}
