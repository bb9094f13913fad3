/*
 * Draws small scenes into a screen of 128 by 72 pixels and compares single pixels, batch counts
 * and built shapes with values worked out by hand. Nearly all tests follow one path: the fixture
 * makes a canvas, Box hangs colored widgets under it, Draw renders a frame, and Seen reads back
 * the pixel at a point in canvas units. Changes to objects show up in pixels after the next Draw,
 * so the order of change, Draw and check matters. Later steps of a test build on the objects and
 * settings of its earlier steps. Cloth and Caller serve the test of first frames, where objects
 * appear at chosen moments of a frame.
 */
#include <algorithm>
#include <cstring>

#include "engine/canvas/canvases.h"
#include "engine/canvas/sheet.h"
#include "engine/core/extent.h"
#include "engine/render/textures/texture.h"
#include "testing/fingers.h"
#include "testing/frames.h"
#include "testing/picture.h"

using namespace engine;

namespace {
constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

class CanvasTest : public PictureTest {  // a pixel is ten units wide
 protected:
  // The screen of 128 by 72 pixels shows 1280 by 720 canvas units, with the origin in the middle.
  // Every position in the tests relies on this scale unless a test opens another screen.
  CanvasTest() {
    Screen::Open({.width = 128, .height = 72});
    canvas = GameObject::Make("canvas");
    canvas->Add<Canvas>();
  }
  // The place is relative to the parent and marks the middle of the box as long as its pivot is
  // unchanged: place 100 with size 100 covers 50 to 150. The box is added as the last child, so it
  // is drawn over its earlier siblings.
  static Ref<Image> Box(const Ref<GameObject>& parent, vec2 place, vec2 size, const Color& color) {
    const auto box = GameObject::Make("box", parent);
    box->localPosition = vec3(place, 0);
    box->size = size;
    const auto image = box->Add<Image>();
    image->color = color;
    return image;
  }
  // Pixel (64, 36) begins at the origin. {105, 5} gives 64 + 10.5, so pixel 74, which covers the
  // units 100 to 110. Coordinates that end in 5 lie in the middle of a pixel, away from rounding
  // at its edges.
  static Rgba Seen(vec2 units) {  // returns the pixel that contains this point
    return At(Floor(64 + units.x / 10), Floor(36 + units.y / 10));
  }
  // Each call renders another frame, so hasChanged and BatchCount describe that new frame and not
  // the one drawn before.
  const Sheet& Drawn() {
    Draw();
    return *Canvases::SheetOf(*canvas->Get<Canvas>());
  }
  Ref<GameObject> canvas;
};

TEST_F(CanvasTest, ShowsWhatItsWidgetsHoldNow) {
  const auto back = Box(canvas, {0, 0}, {400, 400}, kRed), front = Box(back->Object(), {100, 0}, {100, 100}, kGreen);
  Draw();
  EXPECT_EQ(Seen({-5, 5}), kRedPixel);
  EXPECT_EQ(Seen({105, 5}), kGreenPixel);
  EXPECT_EQ(Seen({205, 5}), kBlackPixel);
  // This is a second frame with nothing touched since the first, so the sheet must be kept as it
  // is.
  EXPECT_FALSE(Drawn().hasChanged);

  front->color = kBlue;
  EXPECT_TRUE(Drawn().hasChanged);
  EXPECT_EQ(Seen({105, 5}), kBluePixel);
  // The back box now covers 0 to 400, and its child follows to 250 to 350 without being touched
  // itself.
  back->Object()->localPosition.x = 200;
  Draw();
  EXPECT_EQ(Seen({-5, 5}), kBlackPixel);
  EXPECT_EQ(Seen({305, 5}), kBluePixel);
  const auto group = back->Object()->Add<Group>();
  group->alpha = 0.2f;
  Draw();
  // An alpha of 0.2 leaves 0.2 * 255 = 51 of the red over black.
  EXPECT_EQ(Seen({205, 5}), (Rgba{51, 0, 0, 255}));
  group->alpha = 1;
  front->Object()->localScale = vec3(0);
  Draw();
  EXPECT_EQ(Seen({305, 5}), kRedPixel);
  front->Object()->localScale = vec3(1);
  // As the first child, the blue box is drawn before the green one that is added next. Green
  // covers 275 to 325 on top, and blue stays visible at 345.
  front->Object()->MoveToFirst();
  Box(back->Object(), {100, 0}, {50, 50}, kGreen);
  back->SetEnabled(false);  // its children stay visible
  Draw();
  EXPECT_EQ(Seen({305, 5}), kGreenPixel);
  EXPECT_EQ(Seen({345, 5}), kBluePixel);
  EXPECT_EQ(Seen({205, 5}), kBlackPixel);

  const auto part = GameObject::Make("part", back->Object());  // a nested canvas moves with its parent
  part->Add<Canvas>()->order = 1;
  Box(part, {0, 100}, {50, 50}, kRed);
  Draw();
  EXPECT_EQ(Seen({205, 105}), kRedPixel);
  // The group sits on the parent of the nested canvas, so its alpha has to reach through to that
  // canvas, too.
  group->alpha = 0;
  Draw();
  EXPECT_EQ(Seen({205, 105}), kBlackPixel);
  EXPECT_EQ(Seen({305, 5}), kBlackPixel);
}

// Their Update may still have to hide them, or to set their colors.
TEST_F(CanvasTest, DrawsNothingThatMissedTheUpdatesOfTheFrame) {
  // Having an Update of its own is what makes an object wait. Its body may be empty.
  struct Updated : Component {
    void Update() override {}
  };
  const auto late = Box(canvas, {0, 0}, {100, 100}, kRed)->Object();
  const auto lateWithout = Box(canvas, {200, 0}, {100, 100}, kRed)->Object();
  const auto shownAgain = Box(canvas, {400, 0}, {100, 100}, kRed)->Object();
  late->Add<Updated>();
  shownAgain->Add<Updated>();
  late->SetActive(false);
  lateWithout->SetActive(false);
  Draw();
  // The task resumes within the next Draw, after the updates of that frame. All three objects are
  // switched on there, but they differ in what they missed: late has an Update that did not run,
  // lateWithout has none to miss, and shownAgain was already updated before it was switched off
  // and on.
  canvas->Get<Canvas>()->StartTask([=]() -> Task {
    co_await NextFrame();
    shownAgain->SetActive(false);
    for (const Ref<GameObject>& object : {late, lateWithout, shownAgain}) object->SetActive(true);
  });
  Draw();
  EXPECT_EQ(Seen({5, 5}), kBlackPixel);
  EXPECT_EQ(Seen({205, 5}), kRedPixel);
  EXPECT_EQ(Seen({405, 5}), kRedPixel);
  Draw();
  EXPECT_EQ(Seen({5, 5}), kRedPixel);
}

TEST_F(CanvasTest, FadesGroupsAsOnePicture) {
  // The green strip covers -50 to 50 in height. It is the background for the checks at y = 5,
  // while those at y = 105 lie over black.
  Box(canvas, {0, 0}, {600, 100}, kGreen);
  const auto back = Box(canvas, {0, 0}, {400, 400}, kRed), front = Box(back->Object(), {100, 0}, {100, 100}, kBlue);
  back->Object()->Add<Group>()->alpha = 0.2f;
  Draw();
  // Red at 0.2 over green gives 0.2 * 255 = 51 red and 0.8 * 255 = 204 green.
  EXPECT_EQ(Seen({-5, 5}), (Rgba{51, 204, 0, 255}));
  // Blue hides the red inside the group first, and the result is faded as a whole. Fading each box
  // by itself would leave some red here.
  EXPECT_EQ(Seen({105, 5}), (Rgba{0, 204, 51, 255})) << "the red box shines through";
  EXPECT_EQ(Seen({105, 105}), (Rgba{51, 0, 0, 255}));
  EXPECT_EQ(Seen({255, 5}), kGreenPixel);
  front->Object()->Add<Group>()->alpha = 0.4f;
  Draw();
  // The inner group mixes 0.4 blue with 0.6 red to (153, 0, 102). The outer one takes 0.2 of that,
  // 30.6 and 20.4, over 204 of green.
  EXPECT_EQ(Seen({105, 5}), (Rgba{31, 204, 20, 255})) << "in a group that fades, too";
  // A canvas inside of a fading group must not disturb how the rest of the group is drawn.
  front->Object()->Add<Canvas>();
  Draw();
  EXPECT_EQ(Seen({-5, 5}), (Rgba{51, 204, 0, 255}));
  // This box begins at y = 1800, far above the upper edge of the screen at 360, so its group has
  // no visible pixels at all.
  Box(canvas, {0, 2000}, {400, 400}, kRed)->Object()->Add<Group>()->alpha = 0.5f;
  Draw();
  EXPECT_EQ(Seen({255, 5}), kGreenPixel) << "what fades outside of the screen changes nothing";
  EXPECT_EQ(Seen({505, 205}), kBlackPixel);
}

TEST_F(CanvasTest, ABroadFrameFadesOnAllSides) {
  const auto frame = Box(canvas, {0, 0}, {600, 600}, kClear);
  // The four bars are 20 units thick and cover 280 to 300 on each side, which leaves the middle
  // empty. They overlap in the corners.
  for (const vec2 side : {vec2(0, 290), vec2(0, -290), vec2(290, 0), vec2(-290, 0)})
    Box(frame->Object(), side, side.x ? vec2(20, 600) : vec2(600, 20), kRed);
  frame->Object()->Add<Group>()->alpha = 0.2f;
  Draw();
  // -292 falls into the outermost pixel of the frame, -300 to -290, and 288 into the inner pixel
  // of the opposite bar, 280 to 290. The inner loop walks all 60 pixels along a side, corners
  // included. There, bars that fade one by one would add up to 0.36, about 92, instead of 51.
  for (const int far : {-292, 288})
    for (int near = -292; near < 300; near += 10) {
      EXPECT_EQ(Seen({far, near}), (Rgba{51, 0, 0, 255})) << near;
      EXPECT_EQ(Seen({near, far}), (Rgba{51, 0, 0, 255})) << near;
    }
  EXPECT_EQ(Seen({5, 5}), kBlackPixel);
}

TEST_F(CanvasTest, ClipsAtMasks) {
  const auto frame = Box(canvas, {0, 0}, {200, 200}, kClear);
  frame->Object()->Add<Mask>();
  // The box covers -50 to 150 and the mask -100 to 100. The upper right is therefore cut by the
  // mask at 100, and the lower left ends with the box itself at -50.
  Box(frame->Object(), {50, 50}, {200, 200}, kRed);
  Draw();
  EXPECT_EQ(Seen({95, 95}), kRedPixel);
  EXPECT_EQ(Seen({105, 95}), kBlackPixel);
  EXPECT_EQ(Seen({-45, -45}), kRedPixel);
  EXPECT_EQ(Seen({-55, -45}), kBlackPixel);

  frame->Object()->SetLocalAngles({0, 0, 45});  // a diamond with a radius of 141
  const auto all = Box(frame->Object(), {0, 0}, {400, 400}, kGreen);
  Draw();
  // A point is inside of the diamond if |x| + |y| is below 141: 125 + 5 passes, 85 + 85 does not,
  // though (85, 85) was inside before the turn.
  EXPECT_EQ(Seen({125, 5}), kGreenPixel);
  EXPECT_EQ(Seen({85, 85}), kBlackPixel);
  EXPECT_EQ(Seen({-65, 65}), kGreenPixel);
  // The inner mask inherits the turn of 45 degrees, so it is a band along the diagonal x = y that
  // reaches 20 units to either side. What is visible is where the band and the diamond overlap.
  const auto inner = Box(frame->Object(), {0, 0}, {1000, 40}, kClear);
  inner->Object()->Add<Mask>();
  all->Object()->SetParent(inner->Object(), Keep::Local);
  all->Object()->SetLocalAngles({0, 0, 0});
  // The first child is the red box. It hangs on the outer mask alone and would show beside the
  // band.
  frame->Object()->Child(0)->SetActive(false);
  Draw();
  EXPECT_EQ(Seen({55, 55}), kGreenPixel) << "along the inner one";
  EXPECT_EQ(Seen({-55, 55}), kBlackPixel);
  EXPECT_EQ(Seen({105, 105}), kBlackPixel) << "outside the outer one";
  // The move goes along the turned axis of the frame. The band now begins 610 - 500 = 110 units
  // from the middle, just past the frame's edge at 100. That is about (78, 78) on the canvas,
  // while the bounding box of the diamond reaches to 141.
  inner->Object()->localPosition.x = 610;  // outside of the outer mask, but inside of its bounding box
  // The picture has to be long enough to fill the moved band, so that black at (105, 105) is due
  // to the masks and not to a missing picture.
  all->Object()->size.x = 2000;
  Draw();
  EXPECT_EQ(Seen({105, 105}), kBlackPixel);
}

TEST_F(CanvasTest, KeepsSmoothEdgesAPixelWide) {
  Box(canvas, {0, 0}, {200, 200}, kRed)->radius = 50;
  Draw();
  // With ten times the resolution, a pixel is one unit wide and the right edge lies at 640 + 100.
  // An edge that kept the softness of the first screen would be about ten pixels wide and blur the
  // two pixels checked below.
  Screen::Open({.width = 1280, .height = 720});
  Draw();
  EXPECT_EQ(At(640 + 98, 360), kRedPixel);
  EXPECT_EQ(At(640 + 102, 360), kBlackPixel);
}

TEST_F(CanvasTest, DrawsWhatDoesNotOverlapTogether) {
  const uint8_t grey[4] = {128, 128, 128, 255};
  const auto texture = [&] { return Texture::Make(1, 1, Pixels::Rgba8, std::as_bytes(std::span(grey))); };
  const Own<Texture> a = texture(), b = texture();
  for (int i = 0; i < 30; ++i) {
    // The places form a grid of 6 columns, 200 units apart, and 5 rows, 100 units apart. Boxes of
    // 150 by 80 leave gaps, so items at different places never overlap.
    const vec2 place(i % 6 * 200 - 500, i / 6 * 100 - 200);
    Box(canvas, place, {150, 80}, kWhite)->texture = a;
    Box(canvas, place, {100, 50}, kWhite)->texture = b;
    Box(canvas, place, {20, 20}, kGreen);  // plain color fits into the batch of any texture
  }
  // 90 boxes take two batches: all with texture a first, then all with b together with the green
  // ones on top. The reordering is allowed because each box overlaps just those at its own place,
  // whose order is kept.
  EXPECT_EQ(Drawn().BatchCount(), 2u);
  EXPECT_EQ(Seen({-495, -195}), kGreenPixel);
  EXPECT_EQ(Seen({-465, -195}), (Rgba{128, 128, 128, 255}));
  // It has the texture of the first batch, but it overlaps what is drawn after that batch. Joining
  // it would put the box underneath, so it needs a third.
  Box(canvas, {0, 0}, {1200, 600}, kWhite)->texture = a;  // covers all of them
  EXPECT_EQ(Drawn().BatchCount(), 3u);
}

TEST_F(CanvasTest, DrawsARowOfCardsLikeOne) {
  const uint8_t grey[4] = {128, 128, 128, 255};
  const auto texture = [&] { return Texture::Make(1, 1, Pixels::Rgba8, std::as_bytes(std::span(grey))); };
  const Own<Texture> a = texture(), b = texture();
  for (int i = 0; i < 4; ++i) {
    const auto card = Box(canvas, {i * 200 - 300, 0}, {180, 180}, kRed);
    Box(card->Object(), {0, 0}, {100, 100}, kWhite)->texture = a;
    Box(card->Object(), {0, 0}, {50, 50}, kWhite)->texture = b;
  }
  // The plain red cards share a batch with the pictures of texture a, and those of b follow. Each
  // card still has to come before its own pictures.
  EXPECT_EQ(Drawn().BatchCount(), 2u);
  EXPECT_EQ(Seen({-215, 5}), kRedPixel);
  EXPECT_EQ(Seen({-105, 5}), (Rgba{128, 128, 128, 255})) << "the picture lies on its card";
}

TEST_F(CanvasTest, StandsUnderItsCameraOrInTheWorld) {
  const auto camera = GameObject::Make("camera")->Add<Camera>();
  // An odd position and rotation show that a canvas under a camera keeps its place on the screen
  // however the camera stands.
  camera->Object()->localPosition = {3, -2, 7};
  camera->Object()->SetLocalAngles({20, 130, 10});
  canvas->Get<Canvas>()->camera = camera;
  Box(canvas, {-600, 300}, {40, 40}, kRed);
  Box(canvas, {600, -300}, {40, 40}, kGreen);
  // The picture must come out the same for both values, so the canvas has to adapt to the camera's
  // kind of view.
  for (const float halfHeight : {0.0f, 5.0f}) {
    camera->halfHeight = halfHeight;
    Draw();
    // The red box covers -620 to -580. The first point is in its outermost pixel, the second in
    // the pixel next to it.
    EXPECT_EQ(Seen({-615, 315}), kRedPixel);
    EXPECT_EQ(Seen({-625, 315}), kBlackPixel);
    EXPECT_EQ(Seen({615, -315}), kGreenPixel);
  }
  Touch touch;
  touch.position = Canvas::UnitsToPixels({-590, 310});
  // A touch is measured from the middle of the widget: -590 is 10 units to the right of -600.
  EXPECT_NEAR(touch.On(*canvas->Child(0)).x, 10, 0.01f);

  // A glyph of two metres, four metres in front of the camera.
  camera->halfHeight = 2;
  canvas->Get<Canvas>()->isInWorld = true;
  canvas->SetPosition(camera->Object()->PointToWorld({1, 0, 4}));
  canvas->SetRotation(camera->Object()->Rotation());
  canvas->Child(0)->localPosition = vec3(0);
  canvas->Child(0)->size = vec2(2);
  canvas->Child(1)->SetActive(false);
  Draw();
  // The half height of 2 metres takes 36 pixels, so a metre is 18 pixels. The square is centered
  // one metre to the right, at 64 + 18, and covers 64 to 100 across and 18 to 54 in height.
  EXPECT_EQ(At(64 + 2, 36), kRedPixel);
  EXPECT_EQ(At(64 + 34, 36 + 16), kRedPixel);
  EXPECT_EQ(At(64 - 2, 36), kBlackPixel);
  EXPECT_EQ(At(64 + 18, 36 + 20), kBlackPixel);
  // Nine pixels from the middle of the square are 9 / 18 = 0.5 metres. In the world, touches are
  // measured in its units.
  touch.position = {64 + 18 + 9, 36};
  EXPECT_NEAR(touch.On(*canvas->Child(0)).x, 0.5f, 0.01f);
}

TEST_F(CanvasTest, TakesUpSpritesThatChangeInPlace) {
  const uint8_t pixels[] = {255, 0, 0, 255, 0, 255, 0, 255};
  const Own<Texture> texture = Texture::Make(2, 1, Pixels::Rgba8, std::as_bytes(std::span(pixels)));
  texture->isSmooth = false;
  Sprite sprite, fresh;
  sprite.texture = fresh.texture = texture;
  // The two sprites share the texture, and each shows one of its two pixels: red on the left,
  // green on the right.
  sprite.pixels = {{0, 0}, {1, 1}}, fresh.pixels = {{1, 0}, {1, 1}};
  Box(canvas, {0, 0}, {100, 100}, kWhite)->sprite = &sprite;
  Draw();
  EXPECT_EQ(Seen({5, 5}), kRedPixel);
  // Nothing on the image is assigned here. It still points to the same sprite, so the canvas has
  // to notice that the content behind the pointer is new.
  sprite.TakeOver(fresh);
  Draw();
  EXPECT_EQ(Seen({5, 5}), kGreenPixel);
}

TEST_F(CanvasTest, AButtonThatIsPressedTwiceStaysDown) {
  Box(canvas, {0, 0}, {200, 100}, kWhite)->Object()->Add<Button>();
  Tap({0, 0});
  FingerDown({0, 0});
  // These frames give whatever the first tap left running time to end. It must not release the
  // button while the second finger is still down.
  StepFrames(15);
  EXPECT_EQ(Drawn().widgets[0]->press, 1);
  FingerUp({0, 0});
}

// ---- pictures

TEST_F(CanvasTest, FillsPicturesInAllWays) {
  const Own<Texture> texture = Texture::Make(100, 50, Pixels::Rgba8, std::vector<std::byte>(100 * 50 * 4));
  Sprite sprite;
  sprite.texture = texture;
  // The sprite is the left half of the texture, so its uv run from 0 to 0.5 across and from 0 to 1
  // in height.
  sprite.pixels = {{0, 0}, {50, 50}};
  const auto image = Box(canvas, {0, 0}, {200, 100}, kWhite);
  image->sprite = &sprite;
  const auto build = [&] {
    Shape shape;
    image->Build(shape);
    return shape;
  };
  // Compares the bounds of all corners and of their uv, not the outline between them.
  const auto expect = [&](const Rect& place, const Rect& uv) {
    Extent<vec2> seenPlace, seenUv;
    for (const Shape::Corner& corner : build().corners) {
      seenPlace.Add(vec2(corner.position));
      seenUv.Add(corner.uv);
    }
    const auto isNear = [](const Rect& a, const Rect& b) {
      const vec2 off = glm::max(glm::abs(a.min - b.min), glm::abs(a.size - b.size));
      return std::max(off.x, off.y) < 1e-3f;
    };
    EXPECT_TRUE(isNear(ToRect(seenPlace), place)) << seenPlace.low.x << " " << seenPlace.high.x;
    EXPECT_TRUE(isNear(ToRect(seenUv), uv)) << seenUv.low.x << " " << seenUv.high.x;
  };
  expect({{-100, -50}, {200, 100}}, {{0, 0}, {0.5f, 1}});
  image->keepsShape = true;
  // The square picture fits into 200 by 100 as 100 by 100, centered.
  expect({{-50, -50}, {100, 100}}, {{0, 0}, {0.5f, 1}});
  image->coversAll = true;  // the top and the bottom are cut off
  // To cover a width of 200, the square grows to 200 by 200. Half of its height is visible, from
  // 0.25 to 0.75.
  expect({{-100, -50}, {200, 100}}, {{0, 0.25f}, {0.5f, 0.5f}});
  image->radius = 30;
  const Shape round = build();
  for (const Shape::Corner& corner : round.corners) {  // shows the same at each place
    // Rounding adds corners along the curve. Their uv must follow from the position just as they
    // do for the plain rectangle, or the picture would be distorted near the curve.
    const vec2 uv = vec2(0, 0.25f) + (vec2(corner.position) + vec2(100, 50)) / vec2(200, 100) * 0.5f;
    EXPECT_LT(glm::distance(corner.uv, uv), 1e-4f);
  }
  image->radius = 0;
  image->keepsShape = image->coversAll = false;

  image->kind = Image::Filled;
  image->fill = 0.25f;
  // A quarter of the width is 50 units, and a quarter of the uv width of 0.5 is 0.125. The picture
  // is cut and not squeezed.
  expect({{-100, -50}, {50, 100}}, {{0, 0}, {0.125f, 1}});
  image->isReversed = true;
  expect({{50, -50}, {50, 100}}, {{0.375f, 0}, {0.125f, 1}});
  image->way = Image::Up;
  // It is still reversed, so filling upwards now starts at the top and leaves the uppermost 25
  // units.
  expect({{-100, 25}, {200, 25}}, {{0, 0.75f}, {0.5f, 0.25f}});
  image->way = Image::Round;  // only the upper left quarter remains
  expect({{-100, 0}, {100, 50}}, {{0, 0.5f}, {0.25f, 0.5f}});
  const std::tuple<Image::Way, Image::Origin, bool, Rect> parts[] = {
      {Image::Round, Image::Bottom, false, {{-100, -50}, {100, 50}}},
      {Image::Round, Image::LeftSide, true, {{-100, -50}, {100, 50}}},
      // It opens from the left end of the lower side.
      {Image::HalfRound, Image::Bottom, false, {{-100, -50}, {100, 100}}},
      {Image::HalfRound, Image::Top, true, {{-100, -50}, {100, 100}}},
      {Image::HalfRound, Image::RightSide, false, {{-100, -50}, {200, 50}}},
      // It opens around the lower left corner.
      {Image::QuarterRound, Image::Bottom, false, {{-100, -50}, {200, 100}}},
      {Image::QuarterRound, Image::Top, true, {{-100, -50}, {200, 100}}}};
  for (const auto& [way, origin, isReversed, place] : parts) {
    image->way = way;
    image->origin = origin;
    image->isReversed = isReversed;
    // A quarter of a full turn ends at a side's middle and leaves one quadrant. Half of a half
    // turn leaves half of the box, and half of a quarter turn a triangle along the diagonal, whose
    // bounds are the whole box.
    image->fill = way == Image::Round ? 0.25f : 0.5f;
    // The box is 200 wide for 0.5 of uv and 100 high for 1, hence the division by 400 and 100.
    expect(place, {(place.min + vec2(100, 50)) / vec2(400, 100), place.size / vec2(400, 100)});
  }
  image->fill = 0;
  EXPECT_TRUE(build().corners.empty());

  image->kind = Image::Sliced;
  sprite.border = {10, 5, 20, 5};
  Shape shape = build();
  // Borders on all four sides cut the picture into 3 by 3 parts, each of two triangles with six
  // indices.
  EXPECT_EQ(shape.indices.size(), 9u * 6);
  // The third corner of the first part is where the left and the lower border meet: -100 + 10 and
  // -50 + 5.
  EXPECT_EQ(vec2(shape.corners[2].position), vec2(-90, -45));
  // Without vertical borders, the picture is stretched to the height, and the ends keep their proportions.
  sprite.border = {10, 0, 20, 0};
  shape = build();
  EXPECT_EQ(shape.indices.size(), 3u * 6);
  // The picture of 50 pixels is stretched to a height of 100, so the left end doubles, too, from
  // 10 to 20 units.
  EXPECT_EQ(vec2(shape.corners[2].position), vec2(-80, 50));
  image->Object()->size.x = 30;
  // The ends would need 20 + 40 = 60 units but have 30, so both are halved. The left one ends at
  // -15 + 10 = -5.
  EXPECT_NEAR(build().corners[2].position.x, -5, 1e-4f) << "the ends share what room there is";

  image->Object()->size.x = 100;
  image->isHollow = true;
  // The middle part is left out, and the two ends remain.
  EXPECT_EQ(build().indices.size(), 2u * 6);
  image->isHollow = false;

  image->kind = Image::Tiled;  // 20 pixels of the picture are between the borders
  // Tiles keep their own size. The ends take 30 of the 100 units, and the other 70 need 4 tiles of
  // 20, the last one cut. The height of 100 takes two rows of 50, with two ends in each.
  EXPECT_EQ(build().indices.size(), (2 + 4) * 2u * 6);
  sprite.border = vec4(0);
  image->Object()->size = {125, 50};
  // 125 / 50 is 2.5, so there are three tiles, the last of them half as wide.
  EXPECT_EQ(build().indices.size(), 3u * 6);
  expect({{-62.5f, -25}, {125, 50}}, {{0, 0}, {0.5f, 1}});
  sprite.scale = 2;
  image->UseOwnSize();
  // The 50 pixels of the sprite are divided by its scale of 2.
  EXPECT_EQ(image->Object()->size, vec2(25));
}

TEST_F(CanvasTest, SmallPicturesOfTheirOwnAreDrawnTogether) {
  const auto make = [](const Rgba& color, int size) {
    std::vector<Rgba> pixels(size_t(size * size), color);
    std::vector<std::byte> bytes(pixels.size() * 4);
    std::memcpy(bytes.data(), pixels.data(), bytes.size());
    AddLevels(bytes, size, size);
    return Own(TextureOnGpu::Make(size, size, Pixels::Rgba8, LevelsOf(size, size), bytes, true));
  };
  Own<Texture> pictures[] = {make(kRedPixel, 16), make(kGreenPixel, 16), make(kBluePixel, 100), make(kRedPixel, 600)};
  std::vector<Ref<Image>> images;
  for (const Own<Texture>& picture : pictures) {
    images.push_back(Box(canvas, {-235 + 160 * float(images.size()), 5}, {160, 160}, kWhite));
    images.back()->texture = picture;
  }
  // The three smaller pictures share a page and so a batch, although they are separate textures.
  EXPECT_EQ(Drawn().BatchCount(), 2u) << "the large one is drawn by itself";
  const auto expectColors = [](const std::vector<Rgba>& colors) {
    for (size_t i = 0; i < colors.size(); ++i)
      for (const float edge : {-70.f, 0.f, 70.f}) {
        EXPECT_EQ(Seen({-235 + 160 * float(i) + edge, 5}), colors[i]) << i;
        EXPECT_EQ(Seen({-235 + 160 * float(i), 5 + edge}), colors[i]) << i;
      }
  };
  expectColors({kRedPixel, kGreenPixel, kBluePixel, kRedPixel});

  const Own<Material> own = Material::Make("Canvas/Picture");
  images[1]->material = own;
  // The picture with a material of its own leaves the batch. Those on both sides of it do not
  // overlap it and can stay together.
  EXPECT_EQ(Drawn().BatchCount(), 3u);
  expectColors({kRedPixel, kGreenPixel, kBluePixel, kRedPixel});
  const std::vector<Rgba> kBlue(16 * 16, kBluePixel);
  // Writes into the place on the shared page. The neighbors must keep their colors.
  pictures[0]->Write(std::as_bytes(std::span(kBlue)));
  Draw();
  expectColors({kBluePixel, kGreenPixel, kBluePixel, kRedPixel});

  const vec2 old = TextureOnGpu::FindPlace(*pictures[1])->shift;
  // The place is given up before the two new pictures are made, so one of them can take it.
  pictures[1] = {};
  pictures[1] = make(kRedPixel, 16);
  pictures[0] = make(kGreenPixel, 16);
  images[0]->texture = pictures[0];
  images[1]->texture = pictures[1];
  images[1]->material = nullptr;
  // The pictures are new while the canvas is hidden for three frames, so nothing reads their page
  // until the last round.
  for (const bool isShown : {false, false, false, true}) {  // a page that was not read lately is written first
    canvas->SetActive(isShown);
    Draw();
  }
  EXPECT_EQ(Drawn().BatchCount(), 2u);
  expectColors({kGreenPixel, kRedPixel, kBluePixel, kRedPixel});
  EXPECT_TRUE(TextureOnGpu::FindPlace(*pictures[0])->shift == old ||
              TextureOnGpu::FindPlace(*pictures[1])->shift == old)
      << "places are used again";

  PlaceOnPage::LeaveSparsePages();
  // Each picture now takes a batch of its own, which shows that they have left the shared page.
  // Their colors must survive the move.
  EXPECT_EQ(Drawn().BatchCount(), 4u);
  expectColors({kGreenPixel, kRedPixel, kBluePixel, kRedPixel});
}

TEST_F(CanvasTest, ScreensOfOddShapesHaveABorderOfOneColor) {
  Box(canvas, {0, 0}, {9999, 9999}, kRed);  // a background that reaches beyond the canvas
  // On the square screen, the canvas ends between 10 and 14 pixels from the lower and upper edge;
  // on the broad one, between 78 and 82 from the left and right. The red box is larger than the
  // canvas and must not reach into that border.
  for (const auto& [size, inside, outside] :
       {std::tuple(vec2(100, 100), vec2(50, 14), vec2(50, 10)), {vec2(300, 60), vec2(82, 30), vec2(78, 30)}}) {
    Screen::Open({.borderColor = kBlue, .width = int(size.x), .height = int(size.y)});
    Draw();
    // The mirrored round checks the opposite border, so the canvas has to be centered.
    for (const bool isMirrored : {false, true}) {
      const auto at = [&](vec2 p) {
        return isMirrored ? At(int(size.x - p.x), int(size.y - p.y)) : At(int(p.x), int(p.y));
      };
      EXPECT_EQ(at(inside), kRedPixel) << size.x;
      EXPECT_EQ(at(outside), kBluePixel) << size.x;
    }
  }
}

// It cannot be drawn before it has been updated.
class Cloth : public Image {
 public:
  void Update() override { isHung_ = true; }
  void Build(Shape& shape) override {
    EXPECT_TRUE(isHung_);
    Image::Build(shape);
  }

 private:
  bool isHung_ = false;
};
class Caller : public Widget {
 public:
  void Update() override { Call(inUpdate); }
  void LateUpdate() override { Call(inLateUpdate); }
  void BeforeDrawing() override { Call(beforeDrawing); }
  // The function is taken out of its slot before it runs, so it runs once and may put a new one
  // into the same slot.
  static void Call(std::function<void()>& call) {
    if (const auto once = std::exchange(call, nullptr)) once();
  }
  std::function<void()> inUpdate, inLateUpdate, beforeDrawing, inCamera;
};

TEST_F(CanvasTest, ShowsNothingBeforeItsFirstFrame) {
  using Call = std::function<void()>;
  const Ref<Caller> caller = GameObject::Make("caller", canvas)->Add<Caller>();
  MakeCamera()->Culling.Add(caller, [&](Camera&) { Caller::Call(caller->inCamera); });
  // Gives the caller a frame of its own first, so that the moments below are about the page and
  // not about the caller's start.
  Draw();
  const std::pair<const char*, std::function<void(Call)>> moments[] = {
      {"an update", [&](Call call) { caller->inUpdate = call; }},
      {"a task",
       [&](Call call) {
         caller->StartTask([call]() -> Task {
           co_await NextFrame();
           call();
         });
       }},
      {"a late update", [&](Call call) { caller->inLateUpdate = call; }},
      {"the drawing", [&](Call call) { caller->beforeDrawing = call; }},
      {"a camera", [&](Call call) { caller->inCamera = call; }},
  };
  for (const auto& [name, at] : moments) {
    SCOPED_TRACE(name);
    const auto page = GameObject::Make("page", canvas);
    page->SetActive(false);
    page->Add<Cloth>();
    Box(page, {100, 0}, {100, 100}, kGreen);
    const Ref<MeshRenderer> square = MakeSquare(kRed, {-1, 0, 0});
    // Keeps the square where it is in the world, although its new parent is part of a canvas. It
    // shows that meshes below the page wait as well, not just widgets.
    square->Object()->SetParent(page, Keep::World);
    at([page] { page->SetActive(true); });
    Draw();
    // The green box has no Update, but it hangs below a Cloth that has not been updated, so the
    // whole page waits for one frame.
    EXPECT_EQ(Seen({105, 5}), kBlackPixel);
    EXPECT_EQ(Seen({-355, 5}), kBlackPixel);
    Draw();
    EXPECT_EQ(Seen({105, 5}), kGreenPixel);
    EXPECT_EQ(Seen({-355, 5}), kRedPixel);

    // What is there remains.
    caller->inLateUpdate = [page] {
      // The page was updated earlier in this frame, so switching it off and on must not make it
      // flicker. The added Cloth has missed the updates; Build would report it if it were drawn
      // now.
      page->SetActive(false);
      page->SetActive(true);
      page->Add<Cloth>();
    };
    Draw();
    EXPECT_EQ(Seen({105, 5}), kGreenPixel);
    EXPECT_EQ(Seen({-355, 5}), kRedPixel);
    // The next moment expects black at the same points, so this page has to be gone at once.
    page->DestroyNow();
  }
  caller->inLateUpdate = [&] { Box(canvas, {100, 0}, {100, 100}, kGreen); };
  Draw();
  EXPECT_EQ(Seen({105, 5}), kGreenPixel) << "a picture needs no update";
}

TEST_F(CanvasTest, AWidgetMovesWithItsPivot) {
  const auto box = Box(canvas, {0, 0}, {100, 100}, kRed);
  Draw();
  EXPECT_EQ(Seen({-45, 5}), kRedPixel);
  box->Object()->pivot.x = 0;
  Draw();
  // With the pivot at the left end, the box covers 0 to 100 instead of -50 to 50, although its
  // position has not changed.
  EXPECT_EQ(Seen({-45, 5}), kBlackPixel);
  EXPECT_EQ(Seen({95, 5}), kRedPixel);
}
}  // namespace
