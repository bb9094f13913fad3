#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/platform/screen.h"
#include "game/ui/widgets/button.h"
#include "game/ui/widgets/radar_chart.h"
#include "game/ui/widgets/tween_utility.h"
#include "testing/fingers.h"
#include "testing/frames.h"

using namespace VX;

namespace {
TEST(ButtonTest, TellsHoldsReleasesAndClicks) {
  struct Case {
    bool isLong, cancels, leaves;
    float seconds;
    std::string_view told;
  };
  for (const Case& c : std::initializer_list<Case>{{true, true, false, 1.2f, "long release "},
                                                   {true, false, false, 1.2f, "long release click "},
                                                   {true, true, false, 0.8f, "release click "},
                                                   {false, true, false, 1.2f, "release click "},
                                                   {true, true, true, 1.2f, "release "}}) {
    Screen::Open({});
    const auto canvas = GameObject::Make("canvas");
    canvas->Add<Canvas>();
    const auto object = GameObject::Make("button", canvas);
    object->size = {100, 100};
    const auto button = object->Add<VX_Button>();
    button->LongPressEnable = c.isLong;
    button->LongPressedCancelClick = c.cancels;
    std::string told;
    button->onLongPress.Add(button, [&] { told += "long "; });
    button->onPushRelease.Add(button, [&] { told += "release "; });
    button->Clicked.Add(button, [&] { told += "click "; });

    FingerDown({0, 0});
    if (c.leaves) FingerMove({300, 0});
    StepSeconds(c.seconds);
    FingerUp({c.leaves ? 300 : 0, 0});
    EXPECT_EQ(told, c.told) << c.seconds;
    canvas->Destroy();
    World::Step();
  }
}

TEST(RadarChartTest, StandsUprightAndRunsClockwise) {
  const auto object = GameObject::Make("chart");
  const auto chart = object->Add<VX_RadarChart>();
  ReadJson(R"({"verticesPercentage": [1, 1, 1], "radius": 100})", {}, chart.Get(), typeOf<VX_RadarChart>);
  chart->SetVerticesPercentage(1, 0.5f);
  Shape shape;
  shape.pixels = 1;
  chart->Build(shape);
  const auto expect = [&](size_t corner, vec2 place) {  // its inner end; the edge lies half a pixel further out
    const vec2 off = vec2(shape.corners[1 + 2 * corner].position) - place;
    EXPECT_LT(std::max(std::abs(off.x), std::abs(off.y)), 1) << corner;
  };
  expect(0, {0, 100});
  expect(1, {43.3f, -25});
  expect(2, {-86.6f, -50});
  object->Destroy();
  World::Step();
}

TEST(TweenUtilityTest, KnowsTheNumbersOfOldDocuments) {
  const std::pair<int, Ease> known[] = {{0, Ease::InQuad},     {11, Ease::InOutQuint},   {13, Ease::OutSine},
                                        {20, Ease::InOutCirc}, {22, Ease::Linear},       {23, Ease::InBounce},
                                        {27, Ease::OutBack},   {31, Ease::InOutElastic}, {32, Ease::Linear},
                                        {33, Ease::Linear},    {-1, Ease::Linear}};
  for (const auto& [number, ease] : known)
    EXPECT_EQ(VX_TweenUtility::ConvertEaseFromLegacyEase(number), ease) << number;
}
}  // namespace
