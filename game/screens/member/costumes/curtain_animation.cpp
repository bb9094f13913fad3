#include "game/screens/member/costumes/curtain_animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/frame.h"
#include "engine/touch.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(CurtainAnimation)

static constexpr int kFolds = 5, kRows = 11;  // on each side
static constexpr float kMetre = 250;          // canvas units

void CurtainAnimation::Awake() { Object()->SetActive(false); }

void CurtainAnimation::PlayCloseAnimation(std::function<void()> callback) {
  Object()->SetActive(true);
  Move(1, std::move(callback));
}
void CurtainAnimation::PlayOpenAnimation(std::function<void()> callback) {
  Move(0, [=, this] {
    Object()->SetActive(false);
    if (callback) callback();
  });
}
void CurtainAnimation::Move(float to, std::function<void()> callback) {
  constexpr float seconds = 0.72f;
  tween_.Stop();
  tween_ = Animate(this, way_, to, seconds, Ease::InOutCubic);
  tween_.Then(std::move(callback));
}

// A finger parts the folds for a moment, and sways the closed curtain when it leaves.
void CurtainAnimation::Feel(const Touch& touch) {
  if (touch.phase == Touch::Ended && isCloseCurtain()) ExecuteShakeTween(1, 0.1f, 1, 1);
  if (touch.phase != Touch::Began) return;
  constexpr float radius = 0.4f;  // metres
  finger_.from = finger_.to = vec3(touch.On(*Object()), 0) / kMetre;
  push_.Stop();
  push_ = Animate(this, finger_.radius = 0, radius, 0.15f);
  push_.Then([this] { push_ = Animate(this, finger_.radius, 0, 0.1f); });
}
void CurtainAnimation::ExecuteShakeTween(int row, float strength, float seconds, int swings) {
  shaking_.Stop();
  shake_ = {row, swings, strength, 1};
  shaking_ = Animate(this, shake_.rest, 0, seconds, Ease::Linear);
}

// ---- the cloth

vec3 CurtainAnimation::PlaceOf(int side, int strand, int row) const {
  const Rect all = Object()->Area();
  const float half = all.size.x / 2, top = all.Max().y - 50, bottom = all.min.y + 84;
  // Open, it is gathered beside the screen. Closed, the sides meet behind each other in the middle.
  const float out = float(side == 0 ? strand : kFolds - strand) / kFolds;  // from the edge to the middle
  const float from = Lerp(-0.45f + 0.15f * out, -0.1f + 1.14f * out, way_) * half;
  return vec3(side == 0 ? all.min.x + from : all.Max().x - from, Lerp(top, bottom, float(row) / (kRows - 1)), 0) /
         kMetre;
}

void CurtainAnimation::Hang() {
  for (int side = 0; side < 2; ++side) {
    std::vector<vec3> points;
    for (int strand = 0; strand <= kFolds; ++strand)
      for (int row = 0; row < kRows; ++row) points.push_back(PlaceOf(side, strand, row));
    Cloth& cloth = sides_[size_t(side)];
    cloth.SetUp(std::move(points), kRows, false);
    cloth.settings = {.bendingStiffness = 0.14f, .pleats = 9, .damping = 0.08f};
  }
}

void CurtainAnimation::Update() {
  // Widgets get no touches while she changes.
  for (const Touch& touch : Touches()) Feel(touch);
  if (std::exchange(size_, Object()->Area().size) != size_) Hang();
  const float swing = std::sin(shake_.rest * float(shake_.swings) * 2 * std::numbers::pi_v<float>);
  const vec3 aside(shake_.strength * shake_.rest * swing / (kRows - 1), 0, 0);  // of each row more than the one above
  for (int side = 0; side < 2; ++side) {
    Cloth& cloth = sides_[size_t(side)];
    for (int strand = 0; strand <= kFolds; ++strand)
      for (int row = 0; row < kRows; ++row)
        cloth.Sew(size_t(strand * kRows + row),
                  PlaceOf(side, strand, row) + aside * float(std::max(row - shake_.row, 0)));
    cloth.capsules.assign(1, finger_);
    cloth.Move(Now.delta);
  }
  Rebuild();
}

// ---- the picture

void CurtainAnimation::Build(Shape& shape) {
  shape.Use(nullptr);
  for (int side = 0; side < 2; ++side)
    for (int fold = 0; fold < kFolds; ++fold) AddFold(shape, side, fold);
  AddTop(shape, Object()->Area());
}
void CurtainAnimation::AddFold(Shape& shape, int side, int fold) const {
  constexpr int columns = 6;
  const Color light = Look::lines[fold];
  const Color dark(vec3(light) * 0.86f, 1);
  const std::vector<vec3>& points = sides_[size_t(side)].Points();
  const auto corner = [&](int column, int row, const Color& its) {
    const float along = float(column) / columns, down = float(row) / (kRows - 1);
    const size_t left = size_t(fold * kRows + row);
    const vec2 place = vec2(glm::mix(points[left], points[left + kRows], along)) * kMetre;
    return shape.AddCorner(place + vec2(0, 26 * std::sin(along * std::numbers::pi_v<float>) * -down), vec2(0), its);
  };
  for (int column = 0; column < columns; ++column) {
    const Color& its = column < 4 ? light : dark;
    uint32_t before[2] = {corner(column, 0, its), corner(column + 1, 0, its)};
    for (int row = 1; row < kRows; ++row) {
      const uint32_t after[2] = {corner(column, row, its), corner(column + 1, row, its)};
      shape.AddTriangle(before[0], before[1], after[0]);
      shape.AddTriangle(before[1], after[1], after[0]);
      std::copy(after, after + 2, before);
    }
  }
}
// Scallops, and the five lines from which all of it hangs. They come down with the first folds.
void CurtainAnimation::AddTop(Shape& shape, const Rect& all) const {
  constexpr int scallops = 8, steps = 12;
  const float up = (1 - way_) * 160, width = all.size.x / scallops, top = all.Max().y + up;
  shape.AddRect({{all.min.x, top}, {all.size.x, 200}}, {}, kWhite);  // for windows with room above
  const Color cream = FindColor("lemon-inset");
  for (int i = 0; i < scallops; ++i) {
    const Color& its = i % 2 ? kWhite : cream;
    const float left = all.min.x + float(i) * width;
    const uint32_t middle = shape.AddCorner({left + width / 2, top}, vec2(0), its);
    uint32_t before = shape.AddCorner({left, top - 64}, vec2(0), its);
    shape.AddTriangle(middle, before, shape.AddCorner({left, top}, vec2(0), its));
    for (int step = 1; step <= steps; ++step) {
      const float along = float(step) / steps;
      const uint32_t next = shape.AddCorner(
          {left + along * width, top - 64 - 48 * std::sin(along * std::numbers::pi_v<float>)}, vec2(0), its);
      shape.AddTriangle(middle, next, before);
      before = next;
    }
    shape.AddTriangle(middle, shape.AddCorner({left + width, top}, vec2(0), its), before);
  }
  for (int i = 0; i < 5; ++i)
    shape.AddRect({{all.min.x, top - 18 - 11 * float(i)}, {all.size.x, 8}}, {}, Look::lines[i]);
}
}  // namespace Live
