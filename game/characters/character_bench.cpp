// A frame of five dancers: motions, faces, hair and skirts. Without `swing`, nothing swings.
#include <benchmark/benchmark.h>

#include "engine/core/allocations.h"
#include "game/characters/character_manager.h"
#include "game/characters/physics/chain_bone_manager.h"
#include "testing/frames.h"
#include "testing/served_files.h"

using namespace Live;

namespace {
void FiveDancers(benchmark::State& state) {
  const ServedFiles files;
  Scene::Active()->SetFrameRate(60);
  const Ref<GameObject> root = Copy(BuiltIn<GameObject>("singleton/render_system")->Child("CharacterManager"));
  const Ref<CharacterManager> manager = root->Get<CharacterManager>();
  bool isReady = false;
  manager->StartTask([&]() -> Task {
    co_await manager->SetupDanceCharacter(std::make_shared<Complex>(Complex{.danceId = 1}));
    co_await manager->SetupDanceMotion(1);
    isReady = true;
  });
  StepUntil([&] { return isReady; });
  manager->StartDanceMotion("dance001", 20, 1);
  ChainBoneManager::enableAll = state.range(0);
  const Ref<GameObject> hand = manager->GetFormationCharacter(3)->Bone("Left_Hand");
  const vec3 before = hand ? hand->Position() : vec3(0);
  StepFrames(120);
  if (!hand || before == hand->Position()) state.SkipWithError("nobody dances");
  const size_t asked = allocations;
  for (auto _ : state) World::Step();
  state.counters["allocations"] = benchmark::Counter(double(allocations - asked), benchmark::Counter::kAvgIterations);
  ChainBoneManager::enableAll = true;
  root->DestroyNow();
  Scene::Active()->SetFrameRate(30);
}
BENCHMARK(FiveDancers)->ArgName("swing")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(2000);
}  // namespace
