// A song's files from the device into memory, while the program goes on with thirty frames a second.
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <thread>

#include "engine/core/core.h"
#include "engine/job.h"
#include "engine/platform/screen.h"
#include "testing/folder.h"
#include "testing/processor_time.h"
#include "testing/resource_files.h"

using namespace Live;

namespace {
// Ends with its benchmark, because the next one of the process has saved files of its own.
struct Device {
  const TestFolder saved;
  ~Device() {
    VX::VX_ResourceManager::RemoveInstance();
    ServerFileManager::RemoveInstance();
    LocalFileManager::RemoveInstance();
    World::Step();
  }
};

// What the program's own files say, as if they were downloads.
std::vector<std::string> PutOnTheDevice(const std::vector<std::string>& folders) {
  std::vector<std::string> keys;
  std::vector<LIVE_ServerAssetData> list;
  for (const std::string& folder : folders)
    for (const std::string& path : Files::List(Files::BuiltIn(folder), ".bundle")) {
      const std::string bytes = Hidden(*Files::Read(path));
      LIVE_ServerAssetData& file = list.emplace_back();
      file.key = Format("song/{0}", keys.size());
      file.hash = Sha1(bytes);
      file.size = int(bytes.size());
      Files::Write(LocalFileManager::GetFilePath(file.key), bytes);
      keys.push_back(file.key);
    }
  WriteFileList(Files::Saved("list"), list);
  ServerFileManager::Instance()->Replace(Files::Saved("list"));
  for (Task task = LocalFileManager::Instance()->RecognizeFiles(ServerFileManager::Instance()->GetAllDataList());
       task.Step();)
    World::Step(Now.real, false);
  return keys;
}

// Of this thread, without what others take from it.
struct Spent {
  Spent() {
    rusage usage;
    getrusage(RUSAGE_THREAD, &usage);
    newPages = usage.ru_minflt;
  }
  double time = ThreadTime();
  long newPages;  // of memory
};

void Load(benchmark::State& state, const std::vector<std::string>& folders) {
  const Device device;
  Screen::Open({.width = 1280, .height = 720});
  const auto manager = VX::VX_ResourceManager::Instance();
  manager->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new ResourceManagerLogic));
  const std::vector<std::string> keys = PutOnTheDevice(folders);

  // A virtual machine takes up to 30 us for each page that the driver gets from the system, which hides all else: what
  // frames cost without that is told apart.
  double slowest = 0, slowestOfAll = 0, size = 0;
  const auto step = [&] {
    const double before = SteadyTime();
    const Spent until;
    World::Step(before, false);
    const Spent now;
    slowestOfAll = std::max(slowestOfAll, now.time - until.time);
    if (now.newPages == until.newPages) slowest = std::max(slowest, now.time - until.time);
    std::this_thread::sleep_for(std::chrono::duration<double>(1 / 30.0 - (SteadyTime() - before)));
  };
  const auto load = [&] {
    const auto song = GameObject::Make("Song");
    std::vector<std::string> answered;
    const double before = SteadyTime();
    for (const std::string& key : keys)
      manager->LoadAssets<Thing>(VX::VX_ResObject(key), song, [&](const auto& all) {
        if (!all.empty()) answered.push_back(key);
      });
    while (manager->QueueExecutingCount()) step();
    const double passed = SteadyTime() - before;
    if (answered != keys) state.SkipWithError("not all are there in order");
    size = double(VX::VX_AssetBundleManager::Instance()->GetTotalFileSize());
    song->DestroyNow();
    bool isUnloaded = false;
    manager->ForceUnloadAll([&] { isUnloaded = true; });
    while (!isUnloaded) step();
    return passed;
  };
  for (auto _ : state) state.SetIterationTime(load());
  state.counters["files"] = double(keys.size());
  state.counters["MB"] = size / (1 << 20);
  state.counters["slowest frame, ms"] = slowest;
  state.counters["with new memory"] = slowestOfAll;
}
BENCHMARK_CAPTURE(Load, Song,
                  {"figures/models", "figures/motions", "stages", "concerts/backscreen", "concerts/cameras",
                   "concerts/common/event", "concerts/common/facial", "concerts/common/lipsync", "concerts/faces"})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10);
BENCHMARK_CAPTURE(Load, Pictures, {"look", "pictures", "pictures/figures", "things"})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10);

// At the start of the program, and behind each download.
constexpr int kFiles = 10'000;
void ReadBothLists(benchmark::State& state) {
  const Device device;
  std::vector<LIVE_ServerAssetData> list(kFiles);
  const auto local = LocalFileManager::Instance();
  for (LIVE_ServerAssetData& file : list) {
    file.key = Format("card/card_sqm/card_sqm_{0:00000000}", &file - list.data());
    file.hash = Sha1(file.key);
    local->UpdateOrInsertData({file.key, file.hash}, [](bool) {});
  }
  AwaitWorkers();
  WriteFileList(Files::Saved("list"), list);
  ServerFileManager::Instance()->Replace(Files::Saved("list"));
  for (auto _ : state) {
    ServerFileManager::RemoveInstance();
    LocalFileManager::RemoveInstance();
    benchmark::DoNotOptimize(ServerFileManager::Instance()->GetData(list[0].key));
    benchmark::DoNotOptimize(LocalFileManager::Instance()->GetData(list[0].key));
  }
}
BENCHMARK(ReadBothLists)->Unit(benchmark::kMillisecond);
void RememberADownload(benchmark::State& state) {
  const Device device;
  int i = 0;
  for (auto _ : state) {
    LocalFileManager::Instance()->UpdateOrInsertData({Format("new/{0}", ++i), Sha1("")}, [](bool) {});
    AwaitWorkers();
  }
}
BENCHMARK(RememberADownload)->Unit(benchmark::kMillisecond)->Iterations(3000);
}  // namespace
