#include "game/data/settings/local_data_manager.h"

#include "engine/program.h"
#include "game/framework/crypt/key_system.h"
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
}  // namespace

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
    LIVE_LocalSaveManager::Instance().Load(localData);
  } catch (...) {
    LogException("the player's data");
  }
  localData.settingData.KeepWithinBounds();
  for (const auto& [key, member] : secrets)
    if (std::string& value = localData.playerSaveData.*member; value.empty())
      value = KeySystem::Get(key).result.value_or("");
}
void LocalDataManager::Save() {
  if (!localData.settingData.isLoaded) Load();  // a full disk has room again, or damaged files were put aside
  if (localData.playerSaveData.isSaveFlag)
    for (const auto& [key, member] : secrets)
      if (const std::string& value = localData.playerSaveData.*member; value != KeySystem::Get(key).result.value_or(""))
        KeySystem::Set(key, value);
  LIVE_LocalSaveManager::Instance().Save(localData);
}
const SettingData& LocalDataManager::Settings() {
  static const SettingData usual;
  return Exist() ? Instance()->localData.settingData : usual;
}
}  // namespace Live
