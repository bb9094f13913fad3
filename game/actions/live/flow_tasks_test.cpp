/*
 * Checks the timing of a title by stepping through it at 60 frames a second and looking at the
 * picture and the task shortly before and after each limit.
 */
#include "game/actions/live/flow_tasks.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "testing/frames.h"

namespace Live::InGame {
TEST(FlowTasksTest, ATitleStandsForTwoSecondsAndHasThree) {
  Screen::Open();
  const FrameRate rate(60);
  const Ref<GameObject> titles = GameObject::Make("Title"), title = GameObject::Make("Title2", titles);
  const Ref<Image> picture = title->Add<Image>();
  title->SetActive(false);
  // Only serves to run the task, for which a component is needed.
  const Ref<Component> anybody = titles->Add<Canvas>();
  const TaskHandle showing = anybody->StartTask(FlowTasks::StartTitle(titles, 1));
  StepSeconds(1.9);
  EXPECT_TRUE(title->IsActive());
  EXPECT_EQ(picture->color.a, 1);
  // Now at 2.3 seconds, past the fading out that ends at about 2.17. The next steps lead to 2.9
  // and 3.1, on both sides of the full three seconds.
  StepSeconds(0.4);
  EXPECT_FALSE(title->IsActive());
  StepSeconds(0.6);
  EXPECT_FALSE(showing.IsOver());
  StepSeconds(0.2);
  EXPECT_TRUE(showing.IsOver());
  titles->Destroy();
  World::Step();
}
}  // namespace Live::InGame
