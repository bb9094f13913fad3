/*
 * Brings the saved records from the database files, and three secrets from KeySystem, into
 * localData and writes them back. Save, DeleteSave and HasUuid all write records through SaveWith,
 * which puts flags, records and secrets into one step that succeeds or is undone. Two states steer
 * this: areSecretsKnown_ keeps unread secrets from being overwritten, and isForceRemovedFile_
 * stops all saving after the files were deleted.
 */
#include "game/data/settings/local_data_manager.h"

#include <map>

#include "game/data/settings/language_of_run.h"
#include "game/framework/command_line.h"
#include "game/framework/crypt/key_system.h"
#include "game/framework/sqlite_manager.h"
#include "game/resources/crypted_value.h"
#include "game/resources/live_file_utility.h"

namespace Live {
namespace {
class LIVE_LocalSaveManager final : public VX::LocalSaveManagerBase<LIVE_LocalSaveManager>,
                                    public VX::VX_SQliteDatabaseCrypt {
 public:
  std::string DbFilePath() const override { return LIVE_FileUtility::LivePersistentDataPath() + "/lsd"; }
  std::string SlaveDbFilePath() const override { return DbFilePath() + "2"; }
  // The two tables have names of their own in the file.
  std::string Encrypt(std::string_view text) const override {
    // Decrypt does not reverse this replacement: it gives "localdata", not the name of the class.
    if (text == VX::LocalSaveTableData::className) text = "localdata";
    else if (text == VX::LocalSaveFlagData::className) text = "flagData";
    return CryptedValue::cryptString(text, CryptDatabase::seed);
  }
  std::string Decrypt(std::string_view text) const override { return CryptedValue::decryptString(text); }

 protected:
  // Files of older versions name their tables like the classes.
  void OnInitialize() override {
    for (const std::string& path : {DbFilePath(), SlaveDbFilePath()})
      if (Files::Exists(path)) try {
          Database file(path);
          // The old name comes from cryptString directly, because Encrypt would already give the
          // present one. A file that was converted before has no such table and stays as it is.
          for (const Table* table : Tables())
            if (const std::string old = CryptedValue::cryptString(table->name, CryptDatabase::seed);
                !file.Run("select name from sqlite_master where name = ?", {old}).empty())
              file.Run("alter table `" + old + "` rename to `" + Encrypt(table->name) + "`");
        } catch (const std::exception&) {
          continue;  // the check that follows repairs a damaged file from the other one
        }
    LocalSaveManagerBase::OnInitialize();
  }
  const VX::VX_SQliteDatabaseCrypt* CryptLogic() const override { return this; }
};
class LIVE_FlagSaveManager final : public VX::LocalFlagSaveBase {
  // Flags share the database of the records, so SaveWith can write both in one transaction.
  VX::VX_SQLiteDatabaseImple& SQLiteDatabase() override { return *LIVE_LocalSaveManager::Instance(); }
};
}  // namespace

static constexpr std::pair<const char*, std::string PlayerSaveData::*> kSecrets[] = {
    {"playerUniqueId", &PlayerSaveData::playerUniqueId},
    {"uuid", &PlayerSaveData::uuid},
    {"playerToken", &PlayerSaveData::playerToken}};
using namespace VX::Common;

static LanguageOfRun languageOfRun;

void LocalDataManager::OnInitialize() { Load(); }
void LocalDataManager::Load() {
  // Only the error "database broken." leads to a second attempt, and isReset is set only if that
  // one succeeds.
  for (const bool isAgain : {false, true}) try {
      LIVE_LocalSaveManager::Instance()->Load(localData);
      isReset |= isAgain;
      break;
    } catch (const std::exception& error) {
      LogException("the player's data");
      if (std::string_view(error.what()) != "database broken.") break;  // else the next attempt begins new files
    }
  localData.settingData.KeepWithinBounds();
  LoadSecrets();
  // This follows the loading, so that Replace keeps the saved language as the player's own. Any
  // value except "ja" selects Taiwan.
  if (!commandLine.language.empty())
    languageOfRun.Replace(localData.settingData.language,
                          commandLine.language == "ja" ? GameConst::Language::Japanese : GameConst::Language::Taiwan);
}

void LocalDataManager::LoadSecrets() {
  // One IO error among the three makes this false. A secret that is merely absent becomes an empty
  // string and counts as known.
  areSecretsKnown_ = true;
  for (const auto& [key, member] : kSecrets) {
    std::string& value = localData.playerSaveData.*member;
    // Values in memory win, so a repeated call fills only the gaps.
    if (!value.empty()) continue;
    const KeySystemBindString saved = KeySystem::Get(key);
    value = saved.result.value_or("");
    areSecretsKnown_ &= saved.errorCode != KeySystemErrorCode::IO;
  }
}
// The secrets are written while the rest can still be undone, and are put back when that fails.
void LocalDataManager::SaveSecrets(std::map<std::string, std::string>& before) {
  if (!areSecretsKnown_) LoadSecrets();
  for (const auto& [key, member] : kSecrets) {
    const std::string& value = localData.playerSaveData.*member;
    const std::string present = KeySystem::Get(key).result.value_or("");
    // An empty value may just mean that reading failed; writing it would erase the stored secret.
    if (value == present || (value.empty() && !areSecretsKnown_)) continue;
    if (KeySystem::Set(key, value) != KeySystemErrorCode::None) Fail("a secret cannot be written");
    // Noted only after a successful Set, so SaveWith puts back just the secrets that were changed.
    before[key] = present;
  }
}
bool LocalDataManager::SaveWith(const std::function<void()>& work) {
  if (isForceRemovedFile_) return false;
  std::map<std::string, std::string> before;
  try {
    if (!localData.settingData.isLoaded) Load();  // a full disk has room again, or damaged files were put aside
    auto& store = *LIVE_LocalSaveManager::Instance();
    // An exception from any of the three steps undoes the store's part here, and the handler below
    // restores the secrets.
    store.AllOrNothing([&] {
      if (work) work();
      languageOfRun.Save(localData.settingData.language, [&] { store.Save(localData); });
      if (localData.playerSaveData.isLoaded) SaveSecrets(before);
    });
  } catch (...) {
    LogException("the player's data");
    for (const auto& [key, value] : before) KeySystem::Set(key, value);
    NotSaved();
    return false;
  }
  onSavedEvent();
  return true;
}
bool LocalDataManager::DeleteSave() {
  isForceRemovedFile_ = isCacheCleared_ = false;
  // The transaction undoes only the store; this copy restores the records in memory.
  const LocalData before = localData;
  const bool isDeleted = SaveWith([&, this] {
    auto& store = *LIVE_LocalSaveManager::Instance();
    for (const auto& flag : store.FetchAll<VX::LocalSaveFlagData>()) FlagSaveManager().ClearFlags(flag.category);
    localData = {};
    localData.playerSaveData.uuid = before.playerSaveData.uuid;
    // With --language this is the language shown. languageOfRun.Save runs after this work and
    // still writes the player's own.
    localData.settingData.language = before.settingData.language;
    // SaveWith looks at playerSaveData.isLoaded after this work. It must be true, or the emptied
    // playerToken and playerUniqueId would not reach KeySystem.
    const auto renew = [](auto&... records) { ((records.isLoaded = true), ...); };
    renew(localData.playerSaveData, localData.gachaSettingData, localData.outGameSettingData, localData.settingData,
          localData.inGameRestartData, localData.characterStoryLocalSave, localData.memberNoteBrowsedData,
          localData.musicReleaseData);
  });
  if (!isDeleted) localData = before;
  return isDeleted;
}
bool LocalDataManager::HasUuid(const std::string& fresh) {
  PlayerSaveData& player = localData.playerSaveData;
  if (!player.isLoaded) Load();
  else if (!areSecretsKnown_) LoadSecrets();
  // Only the length is compared: with "other" as fresh, a stored "known" stays.
  if (player.uuid.size() == fresh.size()) return true;  // the servers refuse any other
  if (!player.isLoaded || !areSecretsKnown_) return false;
  // Stored before it is set in memory, so a failure leaves the player's record as it was.
  if (KeySystem::Set("uuid", fresh) != KeySystemErrorCode::None) return false;
  player.uuid = fresh;
  player.playerUniqueId.clear();  // it belongs to the uuid that was there before
  Save();
  return true;
}

void LocalDataManager::ForceDeletePhysicalSave() {
  const auto store = LIVE_LocalSaveManager::Instance();
  for (const std::string& path : {store->DbFilePath(), store->SlaveDbFilePath()}) {
    VX::VX_SQLiteManager::Instance()->Close(path);
    Database::Remove(path);
  }
  isForceRemovedFile_ = true;
}
void LocalDataManager::CacheClear() {
  ForceDeletePhysicalSave();
  isCacheCleared_ = true;
}
void LocalDataManager::NoticeRebootAfterCacheClear() {
  // The exchange lets only the first call after CacheClear through. After ForceDeletePhysicalSave
  // alone the value is false, and saving stays off.
  if (!std::exchange(isCacheCleared_, false)) return;
  isForceRemovedFile_ = false;
  Save();  // the store sees that its files are new, and writes every record
}

VX::LocalFlagSaveBase& LocalDataManager::FlagSaveManager() {
  static LIVE_FlagSaveManager flags;
  return flags;
}
const SettingData& LocalDataManager::Settings() {
  static const SettingData usual;
  return Exist() ? Instance()->localData.settingData : usual;
}
}  // namespace Live

// The one instantiation that the extern template in the header refers to.
template void VX::SingletonBehaviour<Live::LocalDataManager>::Create();
