#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "engine/world.h"

using namespace engine;

namespace {
class Words : public Widget {  // each character is 10 units wide, each line 20 units high
 public:
  int signs = 0;
  vec2 WantedSize(float width) const override {
    const float line = std::min(float(signs) * 10, width);
    return {line, 20 * float(Ceil(float(signs) * 10 / line))};
  }
};
Ref<GameObject> Box(const Ref<GameObject>& parent, vec2 size) {
  const auto box = GameObject::Make("box", parent);
  box->size = size;
  return box;
}
// Left, bottom, width and height of the child, relative to the lower left corner of the parent.
vec4 In(const Ref<GameObject>& child, const Ref<GameObject>& parent) {
  const Rect own = child->Area();
  return {vec2(child->Position() - parent->Position()) + own.min - parent->Area().min, own.size};
}

TEST(Canvases, HaveAtLeast1280x720UnitsInsideTheSafeArea) {
  const auto object = GameObject::Make("canvas");
  const auto canvas = object->Add<Canvas>();
  const auto part = GameObject::Make("part", object);
  part->Add<Canvas>();
  part->anchorMin = {0, 0}, part->anchorMax = {1, 1}, part->size = {-80, -20};
  const struct {
    int width, height;
    vec4 notch;
    vec2 units;
  } cases[] = {{1280, 720, {}, {1280, 720}},
               {2560, 1440, {}, {1280, 720}},
               {800, 600, {}, {1280, 960}},
               {2100, 900, {}, {1680, 720}},
               {1000, 2000, {}, {1280, 960}},  // narrower than any supported screen
               {2400, 1080, {120, 0, 120, 0}, {1440, 720}}};
  for (const auto& c : cases) {
    Screen::Open({.width = c.width, .height = c.height, .border = c.notch});
    EXPECT_EQ(object->Area().size, c.units) << c.width;
    EXPECT_EQ(part->Area().size, c.units - vec2(80, 20));
  }
  EXPECT_EQ(Canvas::PixelsToUnits({1200, 540}), vec2(0));
  EXPECT_EQ(Canvas::PixelsToUnits({120, 0}), vec2(-720, -360));
  EXPECT_EQ(Canvas::UnitsToPixels({-720, 360}), vec2(120, 1080));
  Screen::Open({});
  canvas->isInWorld = true;
  EXPECT_EQ(object->Area().size, vec2(0));
  object->DestroyNow();
}

struct ShrinkingWords : Words {
  float LeastWidth() const override { return 0.5f; }
};
TEST(Layouts, LetWordsShrinkInARowThatIsTooNarrow) {
  const auto row = GameObject::Make("row");
  row->size = {200, 40};
  row->Add<Layout>()->gap = {10, 0};
  const auto name = GameObject::Make("name", row), sign = Box(row, {40, 40});
  const auto words = name->Add<ShrinkingWords>();
  for (const auto& [signs, width] : {std::pair(10, 100), {15, 150}, {20, 150}, {40, 200}}) {
    words->signs = signs;
    EXPECT_EQ(In(name, row).z, width) << signs;
    EXPECT_EQ(In(sign, row).x, width + 10) << signs;
  }
  row->DestroyNow();
}

TEST(Layouts, PlaceChildrenWheneverTheyAreRead) {
  const auto row = GameObject::Make("row");
  row->size = {400, 100};
  const auto layout = row->Add<Layout>();
  layout->gap = {10, 0};
  layout->border = {5, 10, 5, 20};
  const auto a = Box(row, {50, 30}), b = Box(row, {60, 40}), c = Box(row, {70, 0});
  c->anchorMin.y = 0, c->anchorMax.y = 1, c->size.y = -10;
  EXPECT_EQ(In(a, row), vec4(5, 50, 50, 30));
  EXPECT_EQ(In(b, row), vec4(65, 40, 60, 40));
  EXPECT_EQ(In(c, row), vec4(135, 20, 70, 60));

  a->size.x = 80;
  b->localPosition = {1, 2, 0};  // an offset
  EXPECT_EQ(In(b, row), vec4(96, 42, 60, 40));
  a->SetActive(false);
  EXPECT_EQ(In(b, row), vec4(6, 42, 60, 40));
  layout->align = {1, 0.5f};
  EXPECT_EQ(In(b, row), vec4(256, 27, 60, 40));
  layout->SetEnabled(false);
  EXPECT_EQ(In(b, row), vec4(171, 32, 60, 40));

  layout->SetEnabled(true);
  layout->align = {0, 1};
  layout->kind = Layout::Column;
  layout->gap = {0, 3};
  b->localPosition = vec3(0);
  a->SetActive(true);
  EXPECT_EQ(In(b, row), vec4(5, 7, 60, 40));
  layout->kind = Layout::Grid;
  layout->cell = {180, 30};
  layout->gap = {10, 4};
  EXPECT_EQ(In(b, row), vec4(195, 50, 180, 30));
  EXPECT_EQ(In(c, row), vec4(5, 16, 180, 30));
  row->DestroyNow();
}

TEST(Layouts, TakeTheSizeThatTheirChildrenAndTextsNeed) {
  const auto page = GameObject::Make("page");
  page->size = {200, 500};
  const auto list = GameObject::Make("list", page);
  list->anchorMin = {0, 1}, list->anchorMax = {1, 1}, list->pivot = {0, 1};  // takes the width of the page
  const auto column = list->Add<Layout>();
  column->kind = Layout::Column;
  column->border = {10, 10, 10, 10};
  column->fitsChildren = true;
  const auto title = Box(list, {0, 0}), paragraph = Box(list, {0, 0}), balloon = Box(list, {0, 0});
  title->Add<Words>()->signs = 5;
  const auto words = paragraph->Add<Words>();
  words->signs = 40;
  paragraph->anchorMax.x = 1, paragraph->anchorMin.x = 0;
  balloon->Add<Layout>()->fitsChildren = true;
  balloon->Get<Layout>()->border = vec4(4);
  Box(balloon, {30, 30});
  EXPECT_EQ(list->Area().size, vec2(200, 10 + 20 + 60 + 38 + 10));
  EXPECT_EQ(In(title, page), vec4(10, 470, 50, 20));
  EXPECT_EQ(In(paragraph, page), vec4(10, 410, 180, 60));
  EXPECT_EQ(In(balloon, page), vec4(10, 372, 38, 38));

  words->signs = 10;
  EXPECT_EQ(In(balloon, page), vec4(10, 412, 38, 38));
  list->anchorMax.x = 0;
  EXPECT_EQ(list->Area().size, vec2(120, 10 + 20 + 20 + 38 + 10));
  page->DestroyNow();
}
}  // namespace
