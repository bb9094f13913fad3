#include "engine/animation/pose.h"

#include <algorithm>
#include <cmath>

#include "engine/core/core.h"
#include "engine/field_ref.h"

namespace engine {
std::pmr::memory_resource* Pose::Memory() {
  static auto& memory = *new std::pmr::unsynchronized_pool_resource;
  return &memory;
}

uint32_t Pose::Find(GameObject& root, const Clip::Track& track) {
  const Ref<GameObject> object = track.path.empty() ? &root : root.Child(track.path);
  if (!object) return ~0u;
  const FieldRef field = FindField(*object, track.field);
  if (!field || (field.type->kind != Type::Floats && field.type != &typeOf<float>))
    return ~0u;  // it cannot be animated
  auto* const at = static_cast<float*>(field.at);
  const size_t floats = field.type->size / sizeof(float);
  if (track.values.size() + track.turns.size() != track.times.size() * floats || track.times.empty()) return ~0u;
  for (uint32_t i = 0; i < values_.size(); ++i)
    if (values_[i].at == at && values_[i].owner) return i;
  AnimatedValue target{.owner = field.owner, .at = at};
  target.floats = uint8_t(floats);
  target.turns = field.type == &typeOf<quat>;
  std::copy_n(at, floats, target.rest.begin());
  target.now = target.rest;
  values_.push_back(target);
  return uint32_t(values_.size() - 1);
}

Pose::Bound& Pose::Bind(GameObject& root, const Ref<Clip>& clip) {
  auto found = std::find_if(bound_.begin(), bound_.end(), [&](const Bound& bound) { return bound.clip == clip; });
  if (found == bound_.end()) {
    std::erase_if(bound_, [](const Bound& bound) { return !bound.clip; });
    const size_t count = clip->tracks.size();
    using List = std::pmr::vector<uint32_t>;
    found = bound_.insert(bound_.end(), {clip, List(Memory()), List(count, Memory())});
    found->values.reserve(count);
    for (const Clip::Track& track : clip->tracks) found->values.push_back(Find(root, track));
  } else if (std::exchange(found->searchesAgain, false)) {
    for (size_t i = 0; i < found->values.size(); ++i)
      if (found->values[i] == ~0u) found->values[i] = Find(root, clip->tracks[i]);
  }
  return *found;
}

void Pose::SearchAgain() {
  for (Bound& bound : bound_) bound.searchesAgain = true;
}

void Pose::Begin(Base base) {
  for (AnimatedValue& target : values_) {
    if (base == Base::Rest) target.now = target.rest;
    else if (target.owner) std::copy_n(target.at, target.floats, target.now.begin());
  }
}

void Pose::PutBack(GameObject& root, const Ref<Clip>& clip) {
  for (const uint32_t value : Bind(root, clip).values)
    if (value != ~0u) values_[value].now = values_[value].rest;
}

// Rotations turn the shorter way and are normalized.
static void Mix(std::array<float, 4>& now, const float* to, size_t floats, bool turns, float share) {
  float dot = 0;
  if (turns)
    for (size_t i = 0; i < 4; ++i) dot += now[i] * to[i];
  const float sign = dot < 0 ? -1 : 1;
  float length = 0;
  for (size_t i = 0; i < floats; ++i) {
    now[i] += (sign * to[i] - now[i]) * share;
    length += now[i] * now[i];
  }
  if (!turns || length == 0) return;
  length = 1 / std::sqrt(length);
  for (float& x : now) x *= length;
}

static std::array<float, 4> ValueAt(const Clip::Track& track, size_t key, size_t floats) {
  std::array<float, 4> value{};
  if (track.turns.empty()) std::copy_n(&track.values[key * floats], floats, value.begin());
  else
    for (size_t i = 0; i < 4; ++i) value[i] = float(track.turns[key * 4 + i]) * (1 / Clip::kTurn);
  return value;
}

void Pose::Add(GameObject& root, const Ref<Clip>& clip, float time, float share, bool covers) {
  ++touch_;
  if (clip) {
    Bound& bound = Bind(root, clip);
    for (size_t i = 0; i < bound.values.size(); ++i) {
      if (bound.values[i] == ~0u) continue;
      AnimatedValue& target = values_[bound.values[i]];
      const Clip::Track& track = clip->tracks[i];
      const std::vector<float>& times = track.times;
      size_t key = bound.cursors[i];  // that of the last frame; only a jump in time needs a search
      if (time < times[key] || (key + 4 < times.size() && times[key + 4] <= time))
        key = size_t(std::max<ptrdiff_t>(std::upper_bound(times.begin(), times.end(), time) - times.begin() - 1, 0));
      while (key + 1 < times.size() && times[key + 1] <= time) ++key;
      bound.cursors[i] = uint32_t(key);

      std::array<float, 4> value = ValueAt(track, key, target.floats);
      if (key + 1 < times.size() && time > times[key])
        Mix(value, ValueAt(track, key + 1, target.floats).data(), target.floats, target.turns,
            (time - times[key]) / (times[key + 1] - times[key]));
      if (share >= 1) target.now = value;
      else Mix(target.now, value.data(), target.floats, target.turns, share);
      target.touched = touch_;
    }
  }
  if (!covers) return;
  for (AnimatedValue& target : values_)
    if (target.touched != touch_) Mix(target.now, target.rest.data(), target.floats, target.turns, share);
}

void Pose::Write() {
  for (const AnimatedValue& target : values_)
    if (target.owner) std::copy_n(target.now.begin(), target.floats, target.at);
}
}  // namespace engine
