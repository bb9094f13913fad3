#include "game/data/settings/local_data_manager.h"

#include <algorithm>
#include <map>
#include <unordered_set>

#include "engine/program.h"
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
  std::string Encrypt(std::string_view text) const override {
    return CryptedValue::cryptString(text, CryptDatabase::seed);
  }
  std::string Decrypt(std::string_view text) const override { return CryptedValue::decryptString(text); }

 protected:
  const VX::VX_SQliteDatabaseCrypt* CryptLogic() const override { return this; }
};
class LIVE_FlagSaveManager final : public VX::LocalFlagSaveBase {
  VX::VX_SQLiteDatabaseImple& SQLiteDatabase() override { return *LIVE_LocalSaveManager::Instance(); }
};
}  // namespace

void MusicReleaseData::AddReleasedData(const std::vector<int>& livePlayIds) {
  std::unordered_set<int> known(releasedLivePlayId.begin(), releasedLivePlayId.end());
  known.insert(browsedLivePlayId.begin(), browsedLivePlayId.end());
  for (const int id : livePlayIds)
    if (known.insert(id).second) {
      releasedLivePlayId.push_back(id);
      isSaveFlag = true;
    }
}
void MusicReleaseData::MoveBrowsedData() {
  browsedLivePlayId.insert(browsedLivePlayId.end(), releasedLivePlayId.begin(), releasedLivePlayId.end());
  releasedLivePlayId.clear();
  isSaveFlag = true;
}

void MemberNoteBowsedData::AddStackData(int memberNoteId) {
  if (memberNoteId <= 0 || std::ranges::count(stackMemberNoteId, memberNoteId)) return;
  if (std::ranges::count(savedMemberNoteId, memberNoteId)) return;
  stackMemberNoteId.push_back(memberNoteId);
  isSaveFlag = true;
}
void MemberNoteBowsedData::MoveStackToSaveData(const std::vector<int>& sentMemberNotes) {
  for (const int id : sentMemberNotes) {
    std::erase(stackMemberNoteId, id);
    if (!std::ranges::count(savedMemberNoteId, id)) savedMemberNoteId.push_back(id);
  }
  isSaveFlag = true;
}

static constexpr std::pair<const char*, std::string PlayerSaveData::*> secrets[] = {
    {"playerUniqueId", &PlayerSaveData::playerUniqueId},
    {"uuid", &PlayerSaveData::uuid},
    {"playerToken", &PlayerSaveData::playerToken}};
using namespace VX::Common;

void LocalDataManager::OnInitialize() {
  Load();
  if (const auto language = Program::Option("language"))  // only this time
    localData.settingData.language = language == "ja" ? GameConst::Language::Japanese : GameConst::Language::Taiwan;
}
void LocalDataManager::Load() {
  try {
    LIVE_LocalSaveManager::Instance()->Load(localData);
  } catch (...) {
    LogException("the player's data");
  }
  localData.settingData.KeepWithinBounds();
  for (const auto& [key, member] : secrets)
    if (std::string& value = localData.playerSaveData.*member; value.empty())
      value = KeySystem::Get(key).result.value_or("");
}

// The secrets are written while the rest can still be undone, and are put back when that fails.
static void SaveSecrets(const PlayerSaveData& player, std::map<std::string, std::string>& before) {
  for (const auto& [key, member] : secrets) {
    const std::string& value = player.*member;
    const std::string present = KeySystem::Get(key).result.value_or("");
    if (value == present) continue;
    if (KeySystem::Set(key, value) != KeySystemErrorCode::None) Fail("a secret cannot be written");
    before[key] = present;
  }
}
bool LocalDataManager::SaveWith(const std::function<void()>& work) {
  std::map<std::string, std::string> before;
  try {
    if (!localData.settingData.isLoaded) Load();  // a full disk has room again, or damaged files were put aside
    auto& store = *LIVE_LocalSaveManager::Instance();
    store.AllOrNothing([&] {
      if (work) work();
      const bool isPlayerDue = localData.playerSaveData.isSaveFlag;
      store.Save(localData);
      if (isPlayerDue) SaveSecrets(localData.playerSaveData, before);
    });
    return true;
  } catch (...) {
    LogException("the player's data");
  }
  for (const auto& [key, value] : before) KeySystem::Set(key, value);
  LocalData& all = localData;
  for (VX::LocalSaveData* record : std::initializer_list<VX::LocalSaveData*>{
           &all.playerSaveData, &all.settingData, &all.musicReleaseData, &all.memberNoteBowsedData,
           &all.outGameSettingData, &all.gachaSettingData, &all.characterStoryLocalSave})
    record->isSaveFlag = true;
  NotSaved();
  return false;
}
void LocalDataManager::DeleteSave() {
  for (const auto& [key, member] : secrets) KeySystem::Set(key, "");
  const auto store = LIVE_LocalSaveManager::Instance();
  for (const std::string& path : {store->DbFilePath(), store->SlaveDbFilePath()}) {
    VX::VX_SQLiteManager::Instance()->Close(path);
    Database::Remove(path);
  }
  localData = {};
  Load();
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
