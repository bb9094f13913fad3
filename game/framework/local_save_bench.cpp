// The flags of a login, as the game sets them and as bare SQLite would: one table, one file, one transaction.
#include <benchmark/benchmark.h>

#include "game/framework/local_flag_save.h"
#include "game/framework/local_save_manager.h"
#include "testing/folder.h"

namespace VX {
namespace {
constexpr int kFlags = 300, kOldFlags = 3000;

// The baseline for FlagsOfALogin: plain inserts in one transaction, without a look-up for flags
// that are already set.
void BareSQLite(benchmark::State& state) {
  const TestFolder folder;
  Database file(folder.path + "bare.db");
  file.Run("CREATE TABLE flags (category TEXT, key1 TEXT, key2 TEXT, key3 TEXT)");
  const auto set = [&](const char* category, int count) {
    file.AllOrNothing([&] {
      for (int i = 0; i < count; ++i)
        file.Run("INSERT INTO flags VALUES (?, ?, ?, ?)", {category, std::to_string(i), "", ""});
    });
  };
  set("released_mainstory", kOldFlags);
  for (auto _ : state) {
    set("released_costume", kFlags);
    // The new rows are removed while the clock stands still, so each round starts from the same
    // 3000 rows and only the inserts are measured.
    state.PauseTiming();
    file.Run("DELETE FROM flags WHERE category = 'released_costume'");
    state.ResumeTiming();
  }
  state.SetItemsProcessed(state.iterations() * kFlags);
}
// Real time is measured because waiting for the disk uses no processor time.
BENCHMARK(BareSQLite)->UseRealTime()->Unit(benchmark::kMillisecond);

// The two paths lead into a test folder, away from the files that LocalSaveStore uses by default.
struct Store : LocalSaveManagerBase<Store> {
  std::string DbFilePath() const override { return folder.path + "lsd"; }
  std::string SlaveDbFilePath() const override { return folder.path + "lsd2"; }
  const TestFolder folder;
};
struct Flags : LocalFlagSaveBase {
  VX_SQLiteDatabaseImple& SQLiteDatabase() override { return *Store::Instance(); }
};

void FlagsOfALogin(benchmark::State& state) {
  Flags flags;
  const auto set = [&](const char* category, int count) {
    Store::Instance()->AllOrNothing([&] {
      for (int i = 0; i < count; ++i) flags.FlagOn(category, {i});
    });
  };
  set("released_mainstory", kOldFlags);
  for (auto _ : state) {
    set("released_costume", kFlags);
    state.PauseTiming();
    // FlagOn skips flags that are set, so without this the second round would write nothing.
    flags.ClearFlags("released_costume");
    state.ResumeTiming();
  }
  state.SetItemsProcessed(state.iterations() * kFlags);
  // The benchmark library may call this function several times, and a store left over would
  // already hold the flags.
  Store::RemoveInstance();
  World::Step();
}
BENCHMARK(FlagsOfALogin)->UseRealTime()->Unit(benchmark::kMillisecond);
}  // namespace
}  // namespace VX
