#include "game/ui/widgets/object_tools.h"

#include "game/ui/effects/blink.h"
#include "game/ui/lists/icon_pager.h"
#include "game/ui/widgets/toggle_extension.h"
#include "game/ui/widgets/touch_areas.h"
#include "testing/canvas.h"

namespace Live {
namespace {
class ObjectTools : public CanvasFixture {
 protected:
  Ref<GameObject> Put(const char* name) { return GameObject::Make(name, canvas); }
};

TEST_F(ObjectTools, KeepThePlaceAmongSiblings) {
  Put("first");
  const Ref<GameObject> moved = Put("moved");
  Put("last");
  const Ref<TransformOrder> order = moved->Add<TransformOrder>();
  using enum TransformOrder::SiblingType;
  for (const auto& [type, number, place] : {std::tuple(First, 0, 0), {Last, 0, 2}, {Number, 1, 1}}) {
    order->siblingType = type;
    order->OrderNumber = number;
    World::Step();
    EXPECT_EQ(moved->SiblingIndex(), place);
  }
}

TEST_F(ObjectTools, AGroupIsThereOrNot) {
  for (const auto& [alpha, isThere] : {std::pair(0.99f, false), {1.0f, true}}) {
    const Ref<Group> group = Put("group")->Add<Group>();
    group->alpha = alpha;
    group->Object()->Add<ActiveCanvasGroup>();
    World::Step();
    EXPECT_EQ(group->alpha, isThere);
    EXPECT_EQ(group->isTouchable, isThere);
  }
}

TEST_F(ObjectTools, BlinkTogether) {
  const Ref<AlphaBlinkAnimation> blink = Put("blink")->Add<AlphaBlinkAnimation>();
  const Ref<AlphaBlinkAnimationListener> listener = Put("listener")->Add<AlphaBlinkAnimationListener>();
  const Ref<Image> mark = Put("mark")->Add<Image>();
  blink->minAlpha = 0.25f;
  listener->listenTarget = blink;
  listener->targetColors = {mark};
  float least = 1, most = 0;
  for (int i = 0; i < 3 * Now.rate; ++i) {
    World::Step();
    EXPECT_EQ(mark->color.a, blink->CurrentAlpha());
    least = std::min(least, mark->color.a);
    if (i > Now.rate) most = std::max(most, mark->color.a);
  }
  EXPECT_EQ(least, 0.25f);
  EXPECT_EQ(most, 1);
}

TEST_F(ObjectTools, AToggleSwitchesWhateverBelongsToIt) {
  const Ref<GameObject> on = Put("on"), off = Put("off"), object = Put("toggle");
  object->size = {100, 100};
  const Ref<Image> face = Put("face")->Add<Image>();
  face->isTouchable = false;
  const Ref<ToggleExtension> toggle = object->Add<ToggleExtension>();
  toggle->activeObjects = {on};
  toggle->deactiveObjects = {off};
  toggle->colorChanges = {{.targetImage = face, .activeColor = kBlack}};
  toggle->group = "one of them";
  std::string told;
  toggle->onClick.Add(toggle, [&] { told += "click "; });
  toggle->onValueChangedAction = [&](bool isOn) { told += isOn ? "on " : "off "; };
  const auto tap = [] {
    FingerDown({0, 0});
    FingerUp({0, 0});
    StepSeconds(0.2f);
  };
  toggle->BeforeDrawing();
  toggle->IsInvalidTap = true;
  tap();
  EXPECT_FALSE(on->IsActive());
  EXPECT_TRUE(off->IsActive());
  toggle->IsInvalidTap = false;
  tap();
  tap();  // is on already
  EXPECT_TRUE(on->IsActive());
  EXPECT_FALSE(off->IsActive());
  EXPECT_EQ(face->color, kBlack);
  EXPECT_EQ(told, "click on ");
}

TEST_F(ObjectTools, AFingerThatRestsIsNoticedAgainAndAgain) {
  const Ref<GameObject> object = Put("area");
  object->size = {100, 100};
  const Ref<OverlayButton> area = object->Add<OverlayButton>();
  int count = 0;
  area->touchEvent.Add(area, [&] { ++count; });
  for (const auto& [seconds, times] : {std::pair(2.9f, 0), {6.5f, 2}}) {
    count = 0;
    FingerDown({0, 0});
    StepSeconds(seconds);
    FingerUp({0, 0});
    StepSeconds(0.1f);
    EXPECT_EQ(count, times);
  }
}

TEST_F(ObjectTools, ThePagerCountsOnBeyondItsEnds) {
  const Ref<IconPager> pager = Show<IconPager>(R"({"name": "Dots", "size": [200, 20],
    "components": [{"is": "IconPager", "with": {"areaRect": "../Dots", "iconPagerObject": "Dot"}}],
    "children": [{"name": "Dot", "size": [20, 20],
      "components": [{"is": "IconPagerObject", "with": {"onContainer": "On", "offContainer": "Off"}}],
      "children": [{"name": "On"}, {"name": "Off"}]}]})");
  pager->SetUp(4);
  for (const auto& [index, lit] : {std::pair(0, 0), {5, 1}, {-1, 3}}) {
    pager->SetIndex(index);
    World::Step();
    int place = -1;
    for (const Ref<GameObject>& dot : pager->Object()->Children())
      if (dot->IsActive() && ++place == lit) EXPECT_TRUE(dot->Child("On")->IsActive()) << index;
  }
}
}  // namespace
}  // namespace Live
