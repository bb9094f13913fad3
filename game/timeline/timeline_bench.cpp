// A frame of a take with 1,000 keys on 50 tracks, one after another and in any order.
#include <benchmark/benchmark.h>

#include "engine/core/allocations.h"
#include "engine/world.h"
#include "game/timeline/timeline_data.h"
#include "game/timeline/tracks/moving_tracks.h"
#include "game/timeline/tracks/value_tracks.h"

using namespace Pavorine;

namespace {
constexpr int keysOfTrack = 20, framesOfKey = 30;

template <class Track, class Set> void AddTrack(PVTakeData& take, Set set) {
  const Ref<Track> track = take.AddTrack<Track>(GameObject::Make("Target", take.Object()->Parent()));
  if constexpr (requires { track->fieldName; }) track->fieldName = "scale";
  for (int i = 0; i < keysOfTrack; ++i) {
    auto& key = track->AddKey(1 + i * framesOfKey);
    key.easeType = KeyEase(i + 1);
    set(key, float(i * i % 7));
  }
}

void ShowFrames(benchmark::State& state) {
  const Ref<GameObject> object = GameObject::Make("Timeline");
  const Ref<PVTakeData> take = GameObject::Make("Take", object)->Add<PVTakeData>();
  for (int i = 0; i < 10; ++i) {
    AddTrack<PVTranslationTrack>(*take, [](auto& key, float x) { key.position = vec3(x, 1, x * x); });
    AddTrack<PVRotationTrack>(*take, [](auto& key, float x) { key.rotation = vec3(x * 20, x, 0); });
    AddTrack<PVRotationEulerTrack>(*take, [](auto& key, float x) { key.rotation = vec3(0, x * 90, 0); });
    AddTrack<PVPropertyTrack>(*take, [](auto& key, float x) { key.vect4 = vec4(x); });
    AddTrack<PVGOSetActiveTrack>(*take, [](auto& key, float x) { key.setActive = x > 3; });
  }
  const Ref<TimelineData> timeline = object->Add<TimelineData>();
  timeline->Play("Take", true);
  const size_t before = allocations;
  const int step = int(state.range(0));
  int frame = 0;
  for (auto _ : state) timeline->GotoFrame(float(frame = (frame + step) % (keysOfTrack * framesOfKey)));
  state.counters["allocations"] = double(allocations - before);
  size_t keys = 0;
  for (const Ref<PVTrack>& track : take->Tracks()) keys += track->CountKeys();
  state.counters["keys"] = double(keys);
  object->DestroyNow();
  World::Step();
}
BENCHMARK(ShowFrames)->Name("Timeline/frames in order")->Arg(1);
BENCHMARK(ShowFrames)->Name("Timeline/frames in any order")->Arg(371);
}  // namespace
