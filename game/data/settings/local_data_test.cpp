/*
 * Tests the saved records, flags and secrets mostly against real files in a TestFolder. Restart
 * stands for a new start of the program, so what is read after it comes from the files and not
 * from memory. Several tests disturb the files in between: they rename tables, overwrite or delete
 * files, fill the disk or kill a saving process. Small record types and LanguageOfRun are tested
 * in memory alone.
 */
#include "game/data/settings/local_data_manager.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "engine/device.h"
#include "engine/io/bad_disk.h"
#include "engine/log.h"
#include "engine/world.h"
#include "game/data/settings/language_of_run.h"
#include "game/framework/sqlite_manager.h"
#include "game/resources/crypted_value.h"
#include "testing/folder.h"

namespace Live {
namespace {
// Ends the program as far as the saved data is concerned, and starts it again.
LocalDataManager& Restart() {
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  VX::SingletonBase::RemoveAllSingleton();
  World::Step();
  Device::ForgetSavedFiles();
  // References from before a Restart belong to the removed instance, so the tests fetch new ones.
  return *LocalDataManager::Instance();
}
using Ids = std::vector<int>;

TEST(LocalData, ComesBackAfterARestart) {
  const TestFolder folder;
  LocalData& data = Restart().localData;
  data.outGameSettingData._cardSortPriorityData = CardSortPriority::Level;
  data.outGameSettingData._lastUseUnitNo = -1;
  data.characterStoryLocalSave.iniTeamId = 3;
  data.playerSaveData.playerToken = "secret";
  GachaSettingData edited;
  edited.autoLimitbreakRaritys = {RarityType::R, RarityType::SR};
  data.gachaSettingData.CopyData(edited);
  int saved = 0;
  LocalDataManager::Instance()->onSavedEvent.Add(LocalDataManager::Instance(), [&] { ++saved; });
  EXPECT_TRUE(LocalDataManager::Instance()->Save());
  EXPECT_EQ(saved, 1);

  const LocalData& again = Restart().localData;
  EXPECT_EQ(again.outGameSettingData._cardSortPriorityData, CardSortPriority::Level);
  EXPECT_EQ(again.characterStoryLocalSave.iniTeamId, 3);
  EXPECT_EQ(again.playerSaveData.playerToken, "secret");
  EXPECT_EQ(again.gachaSettingData.autoLimitbreakRaritys, edited.autoLimitbreakRaritys);
  EXPECT_TRUE(again.gachaSettingData.autoProtectFlag);

  Restart().FlagSaveManager().FlagOn("released_member", {3});
  EXPECT_TRUE(LocalDataManager::Instance()->DeleteSave());
  // The first pass checks the records in memory right after DeleteSave, the second what the files
  // give after a restart.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(LocalDataManager::Instance()->localData.characterStoryLocalSave.iniTeamId, 0);
    EXPECT_EQ(LocalDataManager::Instance()->localData.playerSaveData.playerToken, "");
    EXPECT_FALSE(LocalDataManager::Instance()->FlagSaveManager().IsFlag("released_member", {3}));
    Restart();
  }
  // The game's folder is deleted while it runs.
  LocalDataManager::Instance()->localData.playerSaveData.playerId = 17;
  EXPECT_TRUE(LocalDataManager::Instance()->Save());
  Files::Remove(Files::Saved("qvrkn"));
  // No record has changed since the last Save, so this one has to notice that the files are gone
  // and write everything again.
  EXPECT_TRUE(LocalDataManager::Instance()->Save());
  EXPECT_EQ(Restart().localData.playerSaveData.playerId, 17);
}

// Older versions named the tables of the file like the classes of their rows.
TEST(LocalData, TakesOverFilesOfOlderVersions) {
  const TestFolder folder;
  Restart().localData.playerSaveData.playerId = 17;
  LocalDataManager::Instance()->FlagSaveManager().FlagOn("released_member", {3});
  EXPECT_TRUE(LocalDataManager::Instance()->Save());
  const auto named = [](std::string_view name) { return CryptedValue::cryptString(name, CryptDatabase::seed); };
  AwaitWrites();
  // Both copies get the old names; otherwise the untouched one could supply the data and hide a
  // failed conversion.
  for (const std::string mirror : {"", "2"}) {
    Database file(Files::Saved("qvrkn/lsd" + mirror));
    // One table holds the records and one the flags.
    EXPECT_EQ(file.Run("select name from sqlite_master").size(), 2u);
    for (const auto& [now, before] : {std::pair("localdata", "LocalSaveTableData"), {"flagData", "LocalSaveFlagData"}})
      file.Run("alter table `" + named(now) + "` rename to `" + named(before) + "`");
  }
  EXPECT_EQ(Restart().localData.playerSaveData.playerId, 17);
  EXPECT_TRUE(LocalDataManager::Instance()->FlagSaveManager().IsFlag("released_member", {3}));
}

TEST(LocalData, TheLanguageOfOneRunIsNotSaved) {
  using enum GameConst::Language;
  LanguageOfRun run;
  GameConst::Language setting = Taiwan, saved = Taiwan;
  // The inner function sees the setting as it is during the save, which is the value that would
  // reach the file.
  const auto save = [&] { run.Save(setting, [&] { saved = setting; }); };
  run.Replace(setting, Japanese);
  save();
  EXPECT_EQ(saved, Taiwan);
  EXPECT_EQ(setting, Japanese);
  // Taiwan differs from the Japanese shown, so Save drops the language it had kept. Japanese then
  // equals the one shown, but nothing is kept any more, and it is saved as the player's choice.
  for (const GameConst::Language chosen : {Taiwan, Japanese}) {
    setting = chosen;
    save();
    EXPECT_EQ(saved, chosen);
  }
}

TEST(LocalData, OutlivesAClearedCache) {
  const TestFolder folder;
  LocalDataManager& local = Restart();
  local.localData.playerSaveData.playerId = 17;
  local.localData.characterStoryLocalSave.iniTeamId = 3;
  EXPECT_TRUE(local.Save());
  local.NoticeRebootAfterCacheClear();  // without a cleared cache it does nothing

  const std::string file = Files::Saved("qvrkn/lsd");
  EXPECT_TRUE(Files::Exists(file));
  local.CacheClear();
  // Changed while there are no files: Save refuses, but the name stays in memory until
  // NoticeRebootAfterCacheClear writes it.
  local.localData.playerSaveData.playerName = "星の歌";
  EXPECT_FALSE(local.Save());
  EXPECT_FALSE(Files::Exists(file) || Files::Exists(file + "2"));
  local.NoticeRebootAfterCacheClear();

  const LocalData& again = Restart().localData;
  EXPECT_EQ(again.playerSaveData.playerId, 17);
  EXPECT_EQ(again.playerSaveData.playerName, "星の歌");
  EXPECT_EQ(again.characterStoryLocalSave.iniTeamId, 3);
}

TEST(LocalData, BeginsAnewWhenAllCopiesAreDamagedAndKnowsIt) {
  const TestFolder folder;
  EXPECT_TRUE(Restart().HasUuid("known"));
  LocalDataManager::Instance()->localData.settingData.Set(&SettingData::systemBgmVolume, 3);
  EXPECT_TRUE(LocalDataManager::Instance()->Save());
  const std::string path = Files::Saved("qvrkn/lsd");
  // The first pass damages one file, which is repaired from the other, so the volume is still 3.
  // The second damages both: the volume falls back to 5 and isReset is true. The uuid survives
  // both, since it is not in these files.
  for (const bool isMirrorToo : {false, true}) {
    // The store is removed before its files are overwritten, so that it does not work on them
    // meanwhile.
    VX::SingletonBase::RemoveAllSingleton();
    Files::Write(path, std::string(9000, '?'));
    if (isMirrorToo) Files::Write(path + "2", std::string(9000, '?'));
    EXPECT_EQ(Restart().isReset, isMirrorToo);
    EXPECT_EQ(LocalDataManager::Settings().systemBgmVolume, isMirrorToo ? 5 : 3);
    EXPECT_EQ(LocalDataManager::Instance()->localData.playerSaveData.uuid, "known");
  }
}

TEST(LocalData, MakesNoAccountThatAFullDiskWouldLose) {
  const TestFolder folder;
  FillDiskAtWrite(1);
  EXPECT_FALSE(Restart().HasUuid("known"));
  FillDiskAtWrite(0);
  // The same instance tries again. The failed attempt must not have left the uuid in memory alone,
  // which the restart below would reveal.
  EXPECT_TRUE(LocalDataManager::Instance()->HasUuid("known"));
  EXPECT_EQ(Restart().localData.playerSaveData.uuid, "known");
}

// Another program has saved the uuid; this one cannot read it at first.
TEST(LocalData, WaitsForSecretsThatCannotBeRead) {
  const TestFolder folder;
  // The child has a memory of its own, so the parent starts without the uuid. _exit keeps the
  // child from running the rest of the test.
  if (const pid_t child = fork()) waitpid(child, nullptr, 0);
  else _exit(Restart().HasUuid("known") ? 0 : 1);
  const std::string file = Files::Saved("secrets.json"), secrets = Files::Read(file).value_or("");
  // A folder in place of each file makes reading fail instead of finding nothing, so
  // areSecretsKnown_ becomes false.
  for (const std::string& path : {file, file + "2"}) {
    Files::Remove(path);
    Files::Write(path + "/a folder", "");
  }
  LocalDataManager& local = Restart();
  EXPECT_FALSE(local.HasUuid("other"));
  local.localData.playerSaveData.playerName = "茜";
  // Saving the other records succeeds, while SaveSecrets leaves out the empty secrets that it
  // could not read.
  EXPECT_TRUE(local.Save());

  for (const std::string& path : {file, file + "2"}) Files::Remove(path);
  Files::Write(file, secrets);
  local.localData.playerSaveData.playerId = 17;
  EXPECT_TRUE(local.Save());
  // The Save before has read the secrets again. "known" is as long as "other", so HasUuid keeps it
  // and answers true.
  EXPECT_TRUE(local.HasUuid("other"));
  EXPECT_EQ(Restart().localData.playerSaveData.uuid, "known");
  EXPECT_EQ(LocalDataManager::Instance()->localData.playerSaveData.playerName, "茜");
}

TEST(LocalData, ReportsEachMemberNoteOnce) {
  MemberNoteBrowsedData notes;
  // 0 and -3 are no valid ids, and the second 4 is waiting already.
  for (const int id : {0, -3, 4, 5, 4, 6}) notes.AddStackData(id);
  EXPECT_EQ(notes.stackMemberNoteId, (Ids{4, 5, 6}));
  notes.MoveStackToSaveData({4, 5});
  // 5 is among the saved ones by now, so it is not stacked again.
  notes.AddStackData(5);
  EXPECT_EQ(notes.stackMemberNoteId, (Ids{6}));
  EXPECT_EQ(notes.savedMemberNoteId, (Ids{4, 5}));
  EXPECT_TRUE(notes.IsStackedData(6) && notes.IsSavedData(5) && !notes.IsStackedData(5));
  MusicReleaseData songs;
  songs.AddReleasedData({7, 8, 7});
  songs.MoveBrowsedData();
  // 8 was moved to the browsed songs, so only 9 is new.
  songs.AddReleasedData({8, 9});
  EXPECT_TRUE(songs.IsAddedBrowsedData(7) && songs.IsAddedReleasedData(9) && !songs.IsAddedReleasedData(8));
  GachaSettingData options;
  options.autoSellFlag = true;
  options.ResetDefault();
  EXPECT_FALSE(options.autoSellFlag);
}

// The program that the next test kills. It reports the number that it finds, or -1 when something is missing, and then
// saves one number after the other and reports each.
constexpr int kReportFile = 100;
// The prefix DISABLED_ keeps this out of a normal run, where descriptor 100 would not be the pipe
// of the other test.
TEST(LocalData, DISABLED_SavesNumbers) {
  LocalDataManager& local = *LocalDataManager::Instance();
  const auto report = [](int number) { return write(kReportFile, &number, sizeof number) == sizeof number; };
  int number = local.localData.settingData.noticeMemberId;
  // The token may be ahead of the records. Secrets are written before the transaction ends, so a
  // kill in between can leave token 42 beside records with 41. A token behind them would mean a
  // lost secret.
  const bool isWhole = local.localData.characterStoryLocalSave.iniTeamId == number &&
                       std::atoi(local.localData.playerSaveData.playerToken.c_str()) >= number &&
                       (!number || local.FlagSaveManager().IsFlag("number", {number}));
  // The number found is reported before the first save. After that a number is reported only once
  // SaveWith has succeeded, and a failed save or report ends the loop.
  for (bool isSaved = report(isWhole ? number : -1); isSaved && isWhole; isSaved = isSaved && report(number)) {
    ++number;
    local.localData.settingData.Set(&SettingData::noticeMemberId, number);
    local.localData.characterStoryLocalSave.iniTeamId = number;
    local.localData.playerSaveData.playerToken = std::to_string(number);
    isSaved = local.SaveWith([&] { local.FlagSaveManager().FlagOn("number", {number}); });
  }
}

// With --gtest_repeat=100 these are 1,000 kills.
TEST(LocalData, SurvivesAProgramThatIsKilled) {
  // Files in memory make the many saves quick. The variable is set before the TestFolder is made,
  // and the child inherits it.
  if (Files::Exists("/dev/shm")) setenv("TMPDIR", "/dev/shm", 1);
  const TestFolder folder;
  std::mt19937 random(std::random_device{}());
  int last = 0;
  for (int kill = 0; kill < 10; ++kill) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    if (!child) {
      // The pipe gets a fixed number because the program started by execl knows nothing of ends. A
      // descriptor made by dup2 stays open across execl.
      dup2(ends[1], kReportFile);
      close(ends[0]);
      close(ends[1]);
      execl("/proc/self/exe", "tests", "--gtest_filter=LocalData.DISABLED_SavesNumbers",
            "--gtest_also_run_disabled_tests", "--gtest_brief=1", nullptr);
      // Reached only when execl fails.
      _exit(1);
    }
    // With this end still open in the parent, the reading loop after the kill would wait forever
    // instead of meeting the end of the pipe.
    close(ends[1]);
    int found = -1;
    ASSERT_EQ(read(ends[0], &found, sizeof found), int(sizeof found));
    // last + 1 is right when the child was killed between the end of its save and the report.
    EXPECT_TRUE(found == last || found == last + 1)
        << found << " after " << last;  // the last save was not reported yet
    last = found;
    // Kills 0, 4 and 8 skip this wait; the others first see one save reported.
    if (kill % 4) read(ends[0], &last, sizeof last);  // the others may die before their first save
    // Up to 20 milliseconds, so that the kills hit different moments of a save.
    usleep(random() % 20'000);
    ::kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    // A child that ended by itself had a failed save or missing data. Its last reports are still
    // in the pipe, and the loop below reads them so that last is the newest number.
    EXPECT_TRUE(WIFSIGNALED(status));
    while (read(ends[0], &last, sizeof last) == sizeof last) continue;
    close(ends[0]);
  }
  EXPECT_GT(last, 0);
}
}  // namespace
}  // namespace Live
