#include "engine/animation/clip_formats.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/animator.h"
#include "engine/io/packed_format.h"

namespace engine {
// Half the memory: the dances of a song have hundreds of thousands of rotations.
static void Compress(Clip::Track& track) {
  if (std::ranges::any_of(track.values, [](float x) { return std::abs(x) > 1; })) return;
  track.turns.reserve(track.values.size());
  for (const float x : track.values) track.turns.push_back(int16_t(std::lround(x * Clip::kTurn)));
  track.values = std::vector<float>();  // frees them
}

static AssetKind::Make ReadClip(const PackedEntry& entry, std::span<const std::byte> bytes) {
  PackedClip packed;
  if (!FromJson(entry.about, packed)) Fail("its description cannot be read");
  if (packed.length && packed.length < 0.001f) Fail("it has no possible length");  // the player counts its rounds
  std::vector<Clip::Track> tracks;
  tracks.reserve(packed.tracks.size());
  const auto take = [&](std::vector<float>& into, uint64_t count) {
    if (count > bytes.size() / sizeof(float)) Fail("its keys are cut off");
    into.resize(count);
    if (count) std::memcpy(into.data(), bytes.data(), count * sizeof(float));
    bytes = bytes.subspan(count * sizeof(float));
    for (const float x : into)
      if (!std::isfinite(x)) Fail("a key is no number");
  };
  for (PackedClip::Track& track : packed.tracks) {
    Clip::Track& made = tracks.emplace_back(
        Clip::Track{std::move(track.path), std::move(track.field), std::move(track.times), std::move(track.values)});
    if (track.keys) {
      take(made.times, track.keys);
      take(made.values, uint64_t(track.keys) * track.numbers);
      if (made.field == "rotation") Compress(made);
    }
    if (!std::is_sorted(made.times.begin(), made.times.end())) Fail("its keys are out of order");
  }
  return [length = packed.length, tracks = std::move(tracks),
          calls = std::move(packed.calls)](const auto&) mutable -> Thing* {
    auto* clip = new Clip;
    clip->length = length;
    clip->tracks = std::move(tracks);
    for (PackedClip::Call& call : calls) clip->calls.push_back({call.time, std::move(call.method), call.value});
    return clip;
  };
}
static const AssetKind clips("clip", ReadClip);

static AssetKind::Make ReadController(const PackedEntry& entry, std::span<const std::byte>) {
  ControllerDocument document;
  if (!FromJson(entry.about, document)) Fail("it cannot be read");
  for (const auto& state : document.states)
    if (state.layer < 0 || state.layer >= kMostLayers) Fail(Format("there is no layer {0}", state.layer));
  return [document](const auto&) -> Thing* {
    auto* controller = new Controller;
    for (const auto& state : document.states)
      controller->states.push_back({state.name, BuiltIn<Clip>(state.clip), state.loops, state.layer});
    for (const auto& t : document.transitions) {
      controller->transitions.push_back({t.from, t.to, {}, t.isAtEnd, t.fadeSeconds});
      for (const auto& when : t.when) controller->transitions.back().when.push_back({when.parameter, when.value});
    }
    return controller;
  };
}
static const AssetKind controllers("controller", ReadController);
}  // namespace engine
