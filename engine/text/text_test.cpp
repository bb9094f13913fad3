#include <algorithm>

#include "engine/canvas.h"
#include "engine/text/face.h"
#include "engine/text/glyphs.h"
#include "engine/text_style.h"
#include "testing/picture.h"

using namespace engine;

namespace {
class TextTest : public PictureTest {  // a pixel is one unit wide
 protected:
  TextTest() {
    Screen::Open({.width = 1280, .height = 720});
    canvas = GameObject::Make("canvas");
    canvas->Add<Canvas>();
  }
  Ref<Text> Show(std::string_view words, float size, vec2 place = {0, 0}) {
    const auto text = GameObject::Make("text", canvas)->Add<Text>();
    text->text = words;
    text->size = size;
    text->Object()->localPosition = vec3(place, 0);
    return text;
  }
  // The brightness of the pixels in a rectangle around the middle of the screen.
  static std::vector<uint8_t> Seen(int left, int bottom, int width, int height) {
    std::vector<Rgba> pixels(size_t(width * height));
    SetTarget(nullptr);
    Drawing::BindTarget();
    gl.ReadPixels(640 + left, 360 + bottom, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    std::vector<uint8_t> light;
    for (const Rgba& pixel : pixels) light.push_back(pixel.r);
    return light;
  }
  Ref<GameObject> canvas;
};

TEST_F(TextTest, IsSharpWhereverItStands) {
  const auto text = Show("港", 20);
  const FontGlyph character = Fonts::Find({}, {}, U'港');
  const Coverage drawn = character.face->Draw(character.glyph, 20, true);
  for (const vec2 place : {vec2(0, 0), vec2(3.3f, -2.4f)}) {
    text->Object()->localPosition = vec3(place, 0);
    Draw();
    Draw();
    // The middle of the character is 7 pixels above the baseline.
    const int left = Round(place.x) + drawn.left, top = Round(place.y) - 7 + drawn.top;
    const std::vector<uint8_t> seen = Seen(left, top - drawn.height, drawn.width, drawn.height);
    for (int y = 0; y < drawn.height; ++y)
      for (int x = 0; x < drawn.width; ++x)
        EXPECT_NEAR(seen[size_t((drawn.height - 1 - y) * drawn.width + x)], drawn.pixels[size_t(y * drawn.width + x)],
                    3)
            << x << ", " << y;
  }
}

TEST_F(TextTest, ShowsItsColorsItsOutlineAndAsMuchAsItShould) {
  const auto text = Show("██", 60);
  text->color = {0, 1, 0, 1};
  text->outline = 5;
  text->outlineColor = {1, 0, 0, 1};
  text->shown = 1;
  Draw();
  const auto at = [](int x, int y) { return At(640 + x, 360 + y); };
  EXPECT_EQ(at(30, 0), kGreenPixel);
  EXPECT_EQ(at(-3, 0), kRedPixel);
  EXPECT_EQ(at(-8, 0), kBlackPixel);
  EXPECT_EQ(at(90, 0), kBlackPixel);
  text->shown = -1;
  text->text = "█<color=#0000ff>█";
  Draw();
  EXPECT_EQ(at(56, 0), kGreenPixel);  // the outline of the other character is behind this one
  EXPECT_EQ(at(90, 0), kBluePixel);
}

TEST_F(TextTest, HasEffectsAndPassesFromColorToColor) {
  const auto at = [](int x, int y) { return At(640 + x, 360 + y); };
  const auto text = Show("█", 60);
  const auto effects = text->Object()->Add<TextEffects>();
  effects->gradient = {{1, 0, 0, 1}, {1, 0, 0, 1}, {0, 0, 1, 1}, {0, 0, 1, 1}};
  Draw();
  EXPECT_GT(at(30, 20).r, at(30, 20).b + 50);
  EXPECT_GT(at(30, -15).b, at(30, -15).r + 50);

  effects->gradient.clear();
  text->text = "　　";
  effects->effects = {TextEffects::Strikethrough, TextEffects::Underline};
  Draw();
  int lines = 0;
  for (int y = -40; y < 40; ++y) lines += at(60, y).r > 200 && at(60, y - 1).r <= 200;
  EXPECT_EQ(lines, 2);
  EXPECT_EQ(at(125, -30).r, 0);

  text->text = "█";
  effects->effects = {TextEffects::Italic};
  Draw();
  const auto left = [&](int y) {
    int x = -40;
    while (x < 60 && at(x, y).r < 128) ++x;
    return x;
  };
  EXPECT_NEAR(left(20) - left(-15), 7, 1);
}

TEST_F(TextTest, KeepsWithinItsRectangle) {
  const auto at = [](int x, int y) { return At(640 + x, 360 + y); };
  const auto text = Show("██████<br><color=#ff0000>█<br><color=#0000ff>█", 60);
  text->Object()->size = {200, 90};  // one line high, and a little over three characters wide
  text->Object()->pivot = {0, 0.5f};
  const auto effects = text->Object()->Add<TextEffects>();
  const auto show = [&](TextEffects::Overflow overflow, int page) {
    effects->overflow = overflow;
    effects->page = page;
    text->Rebuild();
    Draw();
  };
  show(TextEffects::Pages, 2);
  EXPECT_EQ(at(30, 0), kRedPixel);
  show(TextEffects::Pages, 9);  // there are only three
  EXPECT_EQ(at(30, 0), kBluePixel);
  show(TextEffects::Truncates, 1);
  EXPECT_GT(at(150, 0).r, 200);
  EXPECT_EQ(at(210, 0).r, 0);
  show(TextEffects::Ellipsis, 1);
  EXPECT_GT(at(90, 0).r, 200);
  EXPECT_EQ(at(150, 15).r, 0);  // above the three dots
}

TEST_F(TextTest, StaysAsItIsWhileOthersAppear) {
  Show("港", 40);
  Draw();
  const std::vector<uint8_t> before = Seen(0, -40, 60, 80);
  EXPECT_GT(*std::ranges::max_element(before), 200);
  for (const char* other : {"ä", "ö", "ü", "ß", "å"}) {
    Show(other, 40, {200, 0});
    Draw();
    EXPECT_EQ(Seen(0, -40, 60, 80), before) << other;
  }
}

TEST_F(TextTest, KeepsItsPictureWhenOthersNeedTheRoom) {
  Show("港の五線譜", 20);
  Draw();
  Draw();
  const std::vector<uint8_t> before = Seen(0, -20, 100, 40);
  EXPECT_TRUE(std::any_of(before.begin(), before.end(), [](uint8_t light) { return light > 200; }));
  // The boxes are so wide that a few of them fill a page.
  const auto page = [](uint32_t i) { return Glyphs::Shared({nullptr, i, 10}, true, false).page; };
  const uint32_t first = page(0);
  EXPECT_EQ(page(0), first);
  for (uint32_t i = 1; page(i) < first + Glyphs::kMostPages; ++i) ASSERT_LT(i, 1000u);
  for (int i = 0; i < 3; ++i) {
    Draw();
    const std::vector<uint8_t> now = Seen(0, -20, 100, 40);
    for (size_t at = 0; at < now.size(); ++at) ASSERT_NEAR(now[at], before[at], 3) << at;
  }
  EXPECT_FALSE(Glyphs::Page(first));
  EXPECT_GT(page(0), first);
}
}  // namespace
