/*
 * Interrupts a count towards 128400 with a new format and a new value, and checks that the text
 * ends exactly at the latter.
 */
#include "game/ui/counter.h"
#include "engine/text.h"

#include <gtest/gtest.h>

#include "testing/frames.h"

using namespace engine;

namespace {
TEST(Counter, CountsToItsNewValueAndStopsThere) {
  const auto object = GameObject::Make("counter");
  const Ref<Text> text = object->Add<Text>();
  const Ref<Ui::Counter> counter = object->Add<Ui::Counter>();
  World::Step();
  counter->SetValue(128400);
  // A third of the 0.6 seconds: the text has left 0 and not yet arrived.
  StepSeconds(0.2f);
  EXPECT_NE(text->text, "0");
  EXPECT_NE(text->text, "128,400");
  counter->format = "{0}/120";
  counter->SetValue(84);  // while it still counts
  StepSeconds(1);
  EXPECT_EQ(text->text, "84/120");
  object->Destroy();
  World::Step();
}
}  // namespace
