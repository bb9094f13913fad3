/*
 * Turns keyed movements into the pose of a light stick at a given time. Each movement read from
 * the JSON gets its curves smoothed once, in Add, and At then only evaluates them, wrapped into
 * their period.
 */
#include "game/stage/effects/psyllium_animation.h"

#include <algorithm>
#include <cmath>

#include "engine/assets.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/rotation.h"

namespace Live {
namespace {
struct Table {
  std::vector<PsylliumAnimationData> datas;
  FIELDS(Table, datas)
};
}  // namespace

// Smooth through all keys, also where the end meets the beginning. Keys that go back in time are left out.
static Curve Repeating(const std::vector<vec2>& points) {
  Curve curve;
  for (const vec2 point : points)
    if (curve.keys.empty() || point.x > curve.keys.back().time) curve.keys.push_back({point.x, point.y, 0, 0});
  auto& keys = curve.keys;
  // Without keys this wraps around to a huge number, but the loop does not run then. One or two
  // keys keep their slopes of 0.
  const size_t last = keys.size() - 1;
  for (size_t i = 0; keys.size() > 2 && i < keys.size(); ++i) {
    // The last key is the same moment of the cycle as the first, so the neighbor across the seam
    // is one key further in.
    const Curve::Key &before = keys[i ? i - 1 : last - 1], &after = keys[i < last ? i + 1 : 1];
    const float length = keys[last].time - keys[0].time;
    // Across the seam the times differ by a whole cycle. With keys at 0, 1 and 2, the first has
    // the key at 1 on both sides: 1 - 1 + 2 = 2.
    const float span = after.time - before.time + (i == 0 || i == last ? length : 0);
    keys[i].in = keys[i].out = (after.value - before.value) / span;
  }
  return curve;
}

static float RepeatedAt(const Curve& curve, double time) {
  if (curve.keys.empty()) return 0;
  const double from = curve.keys.front().time, length = curve.keys.back().time - from;
  if (length <= 0) return curve.keys.front().value;
  // The remainder is negative for times before the first key: with keys from 0 to 2, -3.75 gives
  // -1.75, which becomes 0.25.
  const double into = std::fmod(time - from, length);
  return curve.At(float(from + (into < 0 ? into + length : into)));
}

static vec3 Along(int axis) {
  using enum PsylliumAnimationData::Axis;
  // None and unknown numbers give a zero vector, so such a curve moves nothing.
  return {axis == AxisX, axis == AxisY, axis == AxisZ};
}

PsylliumAnimation::PsylliumAnimation() : PsylliumAnimation(BuiltIn<TextFile>("concerts/glow-sticks")->text) {}
PsylliumAnimation::PsylliumAnimation(std::string_view json) {
  Table table;
  if (!FromJson(json, table, "concerts/glow-sticks")) return;
  for (PsylliumAnimationData& data : table.datas) Add(std::move(data));
}

void PsylliumAnimation::Add(PsylliumAnimationData data) {
  // An empty name must be tested first, because Find takes it as a request for the first movement.
  if (data.name.empty() || Find(data.name) >= 0) return LogWarning("The movement \"{0}\" is there twice", data.name);
  Movement one{.data = std::move(data)};
  one.rotation = Repeating(one.data.rotationCurve);
  one.moves[0] = Repeating(one.data.moveCurve0);
  one.moves[1] = Repeating(one.data.moveCurve1);
  all_.push_back(std::move(one));
}

int PsylliumAnimation::Find(std::string_view name) const {
  if (name.empty()) return all_.empty() ? -1 : 0;
  const auto found = std::ranges::find(all_, name, [](const Movement& one) { return std::string_view(one.data.name); });
  return found == all_.end() ? -1 : int(found - all_.begin());
}

PsylliumAnimation::Pose PsylliumAnimation::At(int index, double time) const {
  // The index is not checked: a -1 from Find must not get here.
  const Movement& one = all_[size_t(index)];
  const PsylliumAnimationData& data = one.data;
  const vec3 up = FromAngles(Along(data.rotationKind) * RepeatedAt(one.rotation, time)) * vec3(0, 1, 0);
  return {.up = FromAngles({0, data.rotationAxisYOffset, 0}) * up,
          .rootRate = Clamp01(data.rotationRootRate),
          .move = Along(data.moveKind0) * RepeatedAt(one.moves[0], time) +
                  Along(data.moveKind1) * RepeatedAt(one.moves[1], time)};
}
}  // namespace Live
