/*
 * Checks that Enter restores the touches after a Leave, and otherwise leaves the group's own
 * setting alone.
 */
#include "game/ui/effects/rise.h"
#include "engine/canvas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {
TEST(Rise, GivesBackTheTouchesThatItTook) {
  const Ref<GameObject> object = GameObject::Make("Window");
  const Ref<Group> group = object->Add<Group>();
  const Ref<Ui::Rise> rise = object->Add<Ui::Rise>();
  rise->Leave();
  EXPECT_FALSE(group->isTouchable);
  rise->Enter();
  EXPECT_TRUE(group->isTouchable);
  group->isTouchable = false;  // by a screen that is busy
  // There was no Leave since the last Enter, so there is nothing to give back.
  rise->Enter();
  EXPECT_FALSE(group->isTouchable);
  object->DestroyNow();
}
}  // namespace
