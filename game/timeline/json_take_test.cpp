#include "game/timeline/json_take.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/field_ref.h"
#include "engine/world.h"

using namespace Pavorine::TimelineFacade;

namespace {
TEST(JsonTake, HoldsValuesOfEachType) {
  const Ref<GameObject> boat = GameObject::Make("Boat");
  const Ref<Component> group = boat->Add<Group>();
  JSONTake take{.takeName = "Tide", .inits = {}, .actions = {JSONAction()}};
  take.actions[0].SetPath({vec3(1), vec3(2)});
  const Value::List values = {7,
                              1.5f,
                              true,
                              "ebb",
                              vec2(1, 2),
                              vec3(3),
                              Color(1, 0, 0, 1),
                              Rect{{1, 2}, {3, 4}},
                              boat,
                              group,
                              Value::List{1, 2}};
  for (const Value& value : values) take.actions[0].eventParams.emplace_back(value);

  JSONTake read;
  ASSERT_TRUE(FromJson(ToJson(take), read));
  EXPECT_EQ(read.actions[0].GetVector3Path()[1], vec3(2));
  for (size_t i = 0; i < values.size(); ++i) EXPECT_EQ(read.actions[0].eventParams[i].ToObject(), values[i]) << i;
  EXPECT_EQ(read.actions[0].eventParams[9].val_obj, "Group");
  boat->Destroy();
  World::Step();
}
}  // namespace
