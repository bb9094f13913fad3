#include "game/app/flow/widgets/count_badge.h"

#include <gtest/gtest.h>

#include "engine/button.h"
#include "engine/platform/screen.h"
#include "testing/fingers.h"

namespace Live {
namespace {
TEST(CountBadgeTest, BelongsToItsButtonBeyondTheEdge) {
  Screen::Open({});
  const auto canvas = GameObject::Make("canvas");
  canvas->Add<Canvas>();
  const Ref<GameObject> tab = Copy(BuiltIn<GameObject>("screens/missions/tab"), canvas);
  const Ref<CountBadge> badge = tab->GetBelow<CountBadge>(Search::All);
  badge->SetCount(3);
  Tap(vec2(badge->Object()->Position()) + vec2(0, 10));
  EXPECT_TRUE(tab->Get<Toggle>()->IsOn());
  canvas->Destroy();
  World::Step();
}
}  // namespace
}  // namespace Live
