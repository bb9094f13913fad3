#include "game/timeline/tracks/moving_tracks.h"

#include <glm/ext/quaternion_common.hpp>
#include <glm/geometric.hpp>

namespace Pavorine {
REGISTER(PVTranslationTrack)
REGISTER(PVRotationTrack)
REGISTER(PVRotationEulerTrack)
REGISTER(PVOrientationTrack)

static bool IsSame(const vec3& a, const vec3& b) { return glm::dot(a - b, a - b) < 1e-10f; }
static quat Power(const quat& turn, int times) {
  quat all(1, 0, 0, 0);
  for (int i = 0; i < times; ++i) all = glm::normalize(turn * all);
  return all;
}

// ---- positions

void PVTranslationTrack::UpdateCache() {
  KeyedTrack::UpdateCache();
  sections_.clear();
  for (size_t first = 0; first + 1 < keys.size(); first = sections_.back().last) {
    size_t last = first + 1;
    const bool isCurved = keys[first].interp == Interpolation::Curve;
    while (isCurved && last + 1 < keys.size() && keys[last].interp == Interpolation::Curve) ++last;
    std::vector<vec3> points;
    for (size_t i = first; i <= last; ++i) points.push_back(keys[i].position);
    sections_.push_back({first, last, PVPathPreview(points, isCurved)});
  }
}
vec3 PVTranslationTrack::PositionAt(const Moment& moment) const {
  const auto next = std::ranges::upper_bound(
      sections_, moment.frame, {}, [this](const Section& section) { return float(keys[section.first].frame); });
  vec3 position = keys.front().position;
  if (next != sections_.begin()) {
    const Section& section = next[-1];
    const PVTranslationKey &from = keys[section.first], &to = keys[section.last];
    position = from.position;
    if (moment.frame >= float(to.frame)) position = to.position;
    else if (from.CanTween()) {
      const float share = ShareAt(moment, from, to);
      position = from.isConstSpeed ? section.path.GetConstPoint(share) : section.path.GetPoint(share);
    }
  }
  if (moment.round) position += (keys.back().position - keys.front().position) * float(moment.round);
  if (pixelSnap && pixelPerUnit > 0)
    for (int i = 0; i < 3; ++i) position[i] = float(Round(position[i] * pixelPerUnit)) / pixelPerUnit;
  return position;
}
bool PVTranslationTrack::AutoKey(int frame, int frameRate) {
  const vec3 now = target->localPosition;
  const auto before = keys.empty() ? before_ : PositionAt({float(frame), frameRate});
  if (before && IsSame(now, *before)) return false;
  AddKey(frame).position = now;
  UpdateCache();
  return true;
}

// ---- rotations

void PVRotationTrack::UpdateCache() {
  KeyedTrack::UpdateCache();
  rotations_.clear();
  for (const PVRotationKey& key : keys) rotations_.push_back(FromAngles(key.rotation));
}
quat PVRotationTrack::RotationAt(const Moment& moment) const {
  const auto [from, to, share] = SpanAt(moment);
  const quat& start = rotations_[size_t(from - keys.data())];
  const quat now = to ? Slerp(start, (&start)[1], share) : start;
  if (!moment.round) return now;
  return now * Power(glm::inverse(rotations_.front()) * rotations_.back(), moment.round);
}
bool PVRotationTrack::AutoKey(int frame, int frameRate) {
  const quat now = target->LocalRotation();
  const auto before = keys.empty() ? before_ : RotationAt({float(frame), frameRate});
  if (before && std::abs(glm::dot(now, *before)) > 1 - 1e-6f) return false;
  AddKey(frame).rotation = ToAngles(now);
  UpdateCache();
  return true;
}

void PVRotationEulerTrack::PreviewFrame(const Moment& moment) {
  const vec3 angles = RotationAt(moment);
  vec3 now = axis == Axis::All ? angles : target->LocalAngles();
  for (int i = 0; i < 3; ++i)
    if (int(axis) & 1 << i) now[i] = angles[i];
  target->SetLocalAngles(now);
}
bool PVRotationEulerTrack::AutoKey(int frame, int frameRate) {
  const vec3 now = target->LocalAngles();
  const auto before = keys.empty() ? before_ : RotationAt({float(frame), frameRate});
  if (before && IsSame(now, *before)) return false;
  AddKey(frame).rotation = now;
  return true;
}

// ---- looking at something

void PVOrientationTrack::EachTarget(const SeeTarget& see) {
  KeyedTrack::EachTarget(see);
  for (PVOrientationKey& key : keys) see(key.target, key.targetPath);
}
Ref<GameObject> PVOrientationTrack::GetTargetForFrame(float frame) const {
  return keys.empty() ? nullptr : SpanAt({.frame = frame}).from->target;
}
void PVOrientationTrack::PreviewFrame(const Moment& moment) {
  const auto [from, to, share] = SpanAt(moment);
  const vec3 place = target->Position();
  const auto look = [&](const Ref<GameObject>& at) { return LookAlong(at->Position() - place); };
  const Ref<GameObject> start = from->target, end = to ? to->target : nullptr;
  if (start && end && start != end) target->SetRotation(Slerp(look(start), look(end), share));
  else if (start || end) target->SetRotation(look(start ? start : end));
}

// ---- descriptions

using TimelineFacade::JSONInit;
template <class Track> static std::optional<JSONInit> InitOf(const Track& track, const char* type) {
  if (!track.target || track.keys.empty()) return {};
  return JSONInit{.type = type, .go = track.target->name};
}
std::optional<JSONInit> PVTranslationTrack::GetJSONInit() const {
  auto init = InitOf(*this, "position");
  if (init) init->position = keys[0].position;
  return init;
}
std::optional<JSONInit> PVRotationTrack::GetJSONInit() const {
  auto init = InitOf(*this, "rotation");
  const quat rotation = keys.empty() ? quat() : FromAngles(keys[0].rotation);
  if (init) init->rotation = vec4(rotation.x, rotation.y, rotation.z, rotation.w);
  return init;
}
std::optional<JSONInit> PVRotationEulerTrack::GetJSONInit() const {
  auto init = InitOf(*this, "rotation");
  if (init) init->rotation = vec4(keys[0].rotation, 0);
  return init;
}
std::optional<JSONInit> PVOrientationTrack::GetJSONInit() const {
  auto init = InitOf(*this, "orientation");
  if (init && keys[0].target) init->position = keys[0].target->Position();
  return init;
}
}  // namespace Pavorine
