/*
 * Drives the save store through its public calls and then looks at the two SQLite files behind it.
 * The first tests cover loading, saving, flags and rollback; later ones spoil the files or the
 * disk and count what is left. TakeStep writes one record with ten flags as a unit, and CountSteps
 * checks that such units are whole and that both files agree. TryWrites joins them: it restores
 * known files, spoils them as a Start says, lets one write of a step fail, and counts. The store
 * is a singleton, so a test that wants it to begin afresh from the files calls CloseAll first.
 */
#include "game/framework/local_save_manager.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "engine/io/bad_disk.h"
#include "game/framework/local_flag_save.h"
#include "game/framework/sqlite_manager.h"
#include "testing/folder.h"

namespace VX {
namespace {
struct InnerData : LocalSaveData {
  int depth = 1;
  FIELDS_OF(InnerData, LocalSaveData, depth)
};
struct SettingData : LocalSaveData {
  int volume = 5;
  std::optional<std::string> name;
  InnerData inner;
  FIELDS_OF(SettingData, LocalSaveData, volume, name, Key("inner", inner))
};
struct ProgressData : LocalSaveData {
  int steps = 0;
  FIELDS_OF(ProgressData, LocalSaveData, steps)
};
// Rows are found by these keys, not by the member names. The order counts too: setting is saved
// before progress, so a failure at progress leaves setting already written.
struct LocalData {
  SettingData setting;
  ProgressData progress;
  FIELDS(LocalData, Key("settingData", setting), Key("progressData", progress))
};

class Flags : public LocalFlagSaveBase {
  // Asks for the instance at each call and keeps none, so a Flags object stays usable after
  // CloseAll has removed the store.
  VX_SQLiteDatabaseImple& SQLiteDatabase() override { return *LocalSaveManager::Instance(); }
};

// As when the program ends.
void CloseAll() {
  LocalSaveManager::RemoveInstance();  // the rest leaves out one that a full disk has kept from setting itself up
  SingletonBase::RemoveAllSingleton();
  World::Step();
}
const std::string& Main() {
  static const std::string path = Files::Saved("lsd");
  return path;
}
const std::string& Slave() {
  static const std::string path = Files::Saved("lsd2");
  return path;
}
// Two files count as equal when version, rows and row order match. It opens the file on its own,
// so the callers close the store first.
std::string ContentsOf(const std::string& path) {
  Database file(path);
  std::string all = std::to_string(file.Version());
  for (const char* table : {"LocalSaveTableData", "LocalSaveFlagData"})
    for (const Database::Row& row : file.Run(std::string("SELECT * FROM ") + table))
      for (const std::string& cell : row) all += "|" + cell;
  return all;
}

TEST(LocalSave, KeepsWhatHasChanged) {
  const TestFolder folder;
  LocalData data;
  data.setting.volume = 7;
  LocalSaveManager::Instance()->Load(data);  // the first time it saves what is there
  data.setting.volume = 8;
  data.setting.inner.depth = 2;
  LocalSaveManager::Instance()->Save(data);
  CloseAll();

  LocalData again;
  again.setting.name = "unsaved";
  LocalSaveManager::Instance()->Load(again);
  EXPECT_EQ(again.setting.volume, 8);
  EXPECT_EQ(again.setting.inner.depth, 2);
  EXPECT_FALSE(again.setting.name);
  EXPECT_TRUE(again.setting.isLoaded && !again.setting.isSaveFlag);

  LocalData other = again;
  other.setting.volume = 7;
  other.setting.isSaveFlag = other.progress.isSaveFlag = true;
  other.progress.isLoaded = false;
  EXPECT_THROW(LocalSaveManager::Instance()->Save(other), std::runtime_error);
  EXPECT_TRUE(!other.setting.isSaveFlag && other.progress.isSaveFlag);  // those before it are written

  // The save inside is rolled back, and the record must not count as written by it: the same Save
  // afterwards has to put 6 into the store.
  again.setting.volume = 6;
  EXPECT_ANY_THROW(LocalSaveManager::Instance()->AllOrNothing([&] {
    LocalSaveManager::Instance()->Save(again);
    Fail("undone");
  }));
  LocalSaveManager::Instance()->Save(again);
  LocalSaveManager::Instance()->Load(other);
  EXPECT_EQ(other.setting.volume, 6);

  // Saves deleted under a running program: nothing that it still knows is lost.
  Database::Remove(Main());
  Database::Remove(Slave());
  again.progress.steps = 3;
  LocalSaveManager::Instance()->Save(again);
  CloseAll();
  LocalSaveManager::Instance()->Load(other);
  EXPECT_EQ(other.setting.volume, 6);
  EXPECT_EQ(other.progress.steps, 3);

  // The number cannot be read, so volume falls back to its default 5, not to the 6 that `other`
  // still held, while the name beside it is kept.
  LocalSaveManager::Instance()->Update(LocalSaveTableData{"settingData", R"({"volume":8?,"name":"Akane"})"},
                                       {{"key", "settingData"}});
  LocalSaveManager::Instance()->Load(other);
  EXPECT_EQ(other.setting.volume, 5);
  EXPECT_EQ(other.setting.name, "Akane");
  CloseAll();
  EXPECT_EQ(ContentsOf(Main()), ContentsOf(Slave()));
}

TEST(LocalSave, SurvivesAnyDamagedByte) {
  if (Files::Exists("/dev/shm")) setenv("TMPDIR", "/dev/shm", 1);
  const TestFolder folder;
  LocalData saved;
  saved.setting.volume = 8;
  saved.setting.name = "Akane";
  saved.progress.steps = 1234;
  LocalSaveManager::Instance()->Load(saved);
  CloseAll();
  const std::string main = *Files::Read(Main()), slave = *Files::Read(Slave());
  logSink = [](LogLevel, std::string_view) {};
  for (size_t at = 0; at < main.size(); ++at) {
    if (!main[at]) continue;  // nearly all of the file is empty
    std::string damaged = main;
    // Flips one bit, so 'A' (0x41) becomes 'E' (0x45). The second file is put back in every round
    // too, because the load before may have written to it.
    damaged[at] ^= 4;
    Files::Write(Main(), damaged);
    Files::Write(Slave(), slave);
    LocalData loaded;
    LocalSaveManager::Instance()->Load(loaded);
    EXPECT_TRUE(loaded.setting.volume == 8 && loaded.setting.name == "Akane" && loaded.progress.steps == 1234) << at;
    CloseAll();
  }
  logSink = nullptr;
}

TEST(LocalSave, FindsFlagsByTheirFirstKeys) {
  const TestFolder folder;
  Flags flags;
  flags.FlagOn("costume", {1, 2});
  flags.FlagOn("costume", {"1", 3, true});
  flags.FlagOn("costume", {12});
  flags.FlagOn("costumes", {1});
  // Leading keys are enough for a match, and 2 and "2" are the same key. A later key alone is not:
  // {2} finds nothing, though {1, 2} is set.
  EXPECT_TRUE(flags.IsFlag("costume", {1}) && flags.IsFlag("costume", {1, "2"}) && flags.IsFlag("costume", {12}));
  EXPECT_FALSE(flags.IsFlag("costume", {2}) || flags.IsFlag("costume", {12, 1}) || flags.IsFlag("costume", {}));
  flags.FlagOn("costume", {});
  flags.FlagOn("costume", {1, 2, 3, 4});
  // Having no keys or four of them adds no row. The rows counted are costume {1, 2}, {1, 3, true}
  // and {12}, and costumes {1}.
  EXPECT_EQ(LocalSaveManager::Instance()->Count<LocalSaveFlagData>(), 4);

  EXPECT_ANY_THROW(LocalSaveManager::Instance()->AllOrNothing([&] {
    flags.ClearFlags("costume");
    flags.FlagOn("undone", {1});
    Fail("no");
  }));
  EXPECT_TRUE(flags.IsFlag("costume", {1}) && !flags.IsFlag("undone", {1}));

  // Takes away both flags that begin with 1, but not {12}: keys are compared whole, not as text
  // that starts alike.
  flags.FlagOff("costume", {1});
  EXPECT_TRUE(!flags.IsFlag("costume", {1}) && flags.IsFlag("costume", {12}));
  flags.FlagToggle("costume", {12});
  flags.FlagToggle("costume", {13});
  flags.ClearFlags("");
  CloseAll();
  EXPECT_TRUE(!flags.IsFlag("costume", {12}) && flags.IsFlag("costume", {13}) && flags.IsFlag("costumes", {1}));
  flags.ClearFlags("costume");
  EXPECT_EQ(LocalSaveManager::Instance()->Count<LocalSaveFlagData>(), 1);
  CloseAll();
  EXPECT_EQ(ContentsOf(Main()), ContentsOf(Slave()));
}

// ---- what a save has to survive

// One step of a game: a record and its flags, which belong together.
void TakeStep() {
  LocalSaveManager& store = *LocalSaveManager::Instance();
  LocalData data;
  Flags flags;
  // Loads afresh each time, so the count goes on from what the files hold and not from an earlier
  // call.
  store.Load(data);
  store.AllOrNothing([&] {
    ++data.progress.steps;
    store.Save(data);
    for (int i = 0; i < 10; ++i) flags.FlagOn("step", {data.progress.steps, "flag " + std::to_string(i)});
  });
}
// How many steps are there, whole and in both files.
int CountSteps() {
  LocalData data;
  LocalSaveManager::Instance()->Load(data);
  // Each step adds ten flags under its own number, so 2 steps need 20 rows. Another count would
  // mean that a step was kept in part.
  EXPECT_EQ(LocalSaveManager::Instance()->Count<LocalSaveFlagData>(), 10 * data.progress.steps);
  CloseAll();
  EXPECT_EQ(ContentsOf(Main()), ContentsOf(Slave()));
  return data.progress.steps;
}

void Damage(const std::string& path) {
  std::string bytes = *Files::Read(path);
  // Overwrites half of the file from a third of the way in and keeps its size: of 9000 bytes, 3000
  // to 7499 become 'x'.
  bytes.replace(bytes.size() / 3, bytes.size() / 2, bytes.size() / 2, 'x');
  Files::Write(path, bytes);
}
void DropTables(const std::string& path) {
  Database file(path);
  file.Run("DROP TABLE LocalSaveTableData");
  file.Run("DROP TABLE LocalSaveFlagData");
}
// A state of the files before the step. `steps` is what they should still yield: the two taken
// beforehand, or none where both files are removed.
struct Start {
  const char* name;
  std::function<void()> prepare;
  int steps = 2;
};
// The order matters in one place: TryWrites knows the first entry by its address and tries it at
// every single write.
const std::vector<Start> starts{
    {"both files are sound", [] {}},
    {"a first start", [] { Database::Remove(Main()), Database::Remove(Slave()); }, 0},
    {"no main file", [] { Database::Remove(Main()); }},
    {"no second file", [] { Database::Remove(Slave()); }},
    {"an empty main file", [] { Files::Write(Main(), ""); }},
    {"an empty second file", [] { Files::Write(Slave(), ""); }},
    {"a damaged main file", [] { Damage(Main()); }},
    {"a damaged second file", [] { Damage(Slave()); }},
    {"no database in the main file", [] { Files::Write(Main(), std::string(9000, '?')); }},
    {"no tables in the main file", [] { DropTables(Main()); }},
    {"no tables in the second file", [] { DropTables(Slave()); }},
};

// A child process hands these over as its exit status. TryWrites goes on until it sees Kept, so
// that must stand for an undisturbed step alone.
enum Ending { Kept = 0, KeptOnBadDisk, Refused, Died };

// Arms the failure and then takes a step. Writes may be done later in the background, so it waits
// for them before it asks how the step ended.
Ending TakeStepOnBadDisk(void (*fail)(int write), int write) {
  fail(write);
  try {
    TakeStep();
    AwaitWrites();
    return WasDiskReached() ? KeptOnBadDisk : Kept;
  } catch (const std::exception&) {
    return Refused;
  }
}

// From each start takes a step with the disk failing at one of its writes, then at a later one, until the step needs no
// more. `check` gets how it ended and how many steps came to be.
void TryWrites(int stride, Ending (*takeStep)(int write), void (*check)(Ending ending, int steps)) {
  if (Files::Exists("/dev/shm")) setenv("TMPDIR", "/dev/shm", 1);  // thousands of commits would wait for a disk
  const TestFolder folder;
  logSink = [](LogLevel, std::string_view) {};
  TakeStep();
  TakeStep();
  CloseAll();
  const std::string main = *Files::Read(Main()), slave = *Files::Read(Slave());
  int failures = 0;
  for (const Start& start : starts) {
    const testing::ScopedTrace from(__FILE__, __LINE__, start.name);
    Ending ending = Died;
    // With a stride of 12 the writes tried are 1, 13, 25 and so on. Died is only a starting value
    // that lets the loop begin.
    for (int write = 1; ending != Kept; write += &start == &starts[0] ? 1 : stride) {
      const testing::ScopedTrace at(__FILE__, __LINE__, write);
      Database::Remove(Main());
      Database::Remove(Slave());
      Files::Write(Main(), main);
      Files::Write(Slave(), slave);
      start.prepare();
      ending = takeStep(write);
      const int steps = CountSteps();
      check(ending, steps - start.steps);
      ASSERT_FALSE(testing::Test::HasFailure());
      failures += ending != Kept;
    }
  }
  // Shows that failures took place at all. If arming them did nothing, each start would end with
  // Kept at once and the test would pass without testing.
  EXPECT_GT(failures, 50);
  logSink = nullptr;
}

TEST(LocalSave, SurvivesDeathAtAnyWrite) {
  const auto inAnotherProcess = [](int write) {
    // No database is open in this process here, which matters because an SQLite connection must
    // not be carried across a fork. The child leaves with _exit, so no destructor tidies up before
    // the parent looks at the files.
    const pid_t child = fork();
    if (!child) _exit(TakeStepOnBadDisk(DieAtWrite, write));
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? Ending(WEXITSTATUS(status)) : Died;
  };
  TryWrites(12, inAnotherProcess, [](Ending ending, int steps) {
    if (ending == Died) EXPECT_TRUE(steps == 0 || steps == 1);
    else EXPECT_TRUE(ending == Kept && steps == 1);
  });
}
TEST(LocalSave, SurvivesAFullDisk) {
  const auto here = [](int write) {
    const Ending ending = TakeStepOnBadDisk(FillDiskAtWrite, write);
    // The store closes while the disk still fails; only then is the disk mended, so that counting
    // runs undisturbed.
    CloseAll();
    FillDiskAtWrite(0);
    return ending;
  };
  TryWrites(3, here, [](Ending ending, int steps) { EXPECT_EQ(steps, ending == Refused ? 0 : 1); });
}

TEST(LocalSave, HasNoFlagsUntilItsFileCanBeMade) {
  const TestFolder folder;
  Flags flags;
  FillDiskAtWrite(1);
  // Asking gives no rather than an exception, while setting a flag throws. Once there is room
  // again the same object works without a restart.
  EXPECT_FALSE(flags.IsFlag("hint", {1}));
  EXPECT_THROW(flags.FlagOn("hint", {1}), DatabaseError);
  FillDiskAtWrite(0);
  EXPECT_FALSE(flags.IsFlag("hint", {1}));
  flags.FlagOn("hint", {1});
  EXPECT_TRUE(flags.IsFlag("hint", {1}));
  CloseAll();
}

// The disk fills up while the game starts, also while it takes over the file of an older version, which had no log.
TEST(LocalSave, CanBeReadOnAFullDisk) {
  const TestFolder folder;
  TakeStep();
  CloseAll();
  for (const bool isOld : {false, true})
    for (int write = 1; write < 25; ++write) {
      // The temporary is closed at the end of this line, so the change of mode is done before
      // writes begin to fail.
      if (isOld) Database(Main()).Run("PRAGMA journal_mode = DELETE");
      FillDiskAtWrite(write);
      LocalData data;
      LocalSaveManager::Instance()->Load(data);
      EXPECT_EQ(data.progress.steps, 1) << isOld << write;
      CloseAll();
      FillDiskAtWrite(0);
    }
}

// What a killed program leaves: its log is still there, but everything is in the file too.
TEST(LocalSave, NeedsNoLogOnceItIsOnTheDisk) {
  const TestFolder folder;
  TakeStep();
  TakeStep();
  AwaitWrites();
  const std::string main = *Files::Read(Main());
  EXPECT_EQ(std::filesystem::file_size(Main() + "-wal"), 0u)
      << "a log would change a file that is put back from a copy";
  CloseAll();
  Database::Remove(Main());
  Database::Remove(Slave());
  Files::Write(Main(), main);
  EXPECT_EQ(CountSteps(), 2);
}

TEST(LocalSave, WritesLaterInOrderHoweverMuchThereIs) {
  std::vector<int> written;
  // i is copied because it has moved on when the work is run. `written` is read only after
  // AwaitWrites, when no work is left that could add to it.
  for (int i = 0; i < 100'000; ++i) WriteLater([&, i] { written.push_back(i); });
  AwaitWrites();
  EXPECT_EQ(written.size(), 100'000u);
  EXPECT_TRUE(std::ranges::is_sorted(written));
}

TEST(LocalSave, BelievesItsFirstFile) {
  const TestFolder folder;
  TakeStep();
  CloseAll();
  const std::string before = *Files::Read(Main());
  TakeStep();
  CloseAll();
  // The first file now tells of one step and the second of two. CountSteps also requires that they
  // agree afterwards, so the second has to follow.
  Files::Write(Main(), before);  // put back by hand
  EXPECT_EQ(CountSteps(), 1);
}

TEST(LocalSave, BeginsAnewWhenBothFilesAreLost) {
  const TestFolder folder;
  TakeStep();
  CloseAll();
  Damage(Main());
  Damage(Slave());
  try {
    // The loss is reported once, by an exception. The next call has to start with empty files in
    // the same process, after the broken ones were set aside under another name.
    LocalSaveManager::Instance();
    ADD_FAILURE();
  } catch (const std::exception& error) {
    EXPECT_STREQ(error.what(), "database broken.");
  }
  TakeStep();
  EXPECT_EQ(CountSteps(), 1);
  EXPECT_TRUE(Files::Exists(Main() + ".broken") && Files::Exists(Slave() + ".broken"));
}
}  // namespace
}  // namespace VX
