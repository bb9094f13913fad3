/*
 * Loads localData from an encrypted database on the device when the singleton starts, and writes
 * it back on Save. A private save manager supplies the paths and the encryption. Changes to
 * localData stay in memory until Save is called.
 */
#include "game/data/config/local_data_manager.h"

#include "game/resources/crypted_value.h"
#include "game/resources/live_file_utility.h"

namespace Live {
namespace {
class LIVE_LocalSaveManager final : public VX::LocalSaveManagerBase<LIVE_LocalSaveManager>,
                                    public VX::VX_SQliteDatabaseCrypt {
 public:
  std::string DbFilePath() const override { return LIVE_FileUtility::LivePersistentDataPath() + "/lsd"; }
  // A second database next to the first, with "2" added to the name: "lsd2" beside "lsd".
  std::string SlaveDbFilePath() const override { return DbFilePath() + "2"; }
  std::string Encrypt(std::string_view text) const override {
    return CryptedValue::cryptString(text, CryptDatabase::seed);
  }
  std::string Decrypt(std::string_view text) const override { return CryptedValue::decryptString(text); }

 protected:
  // The class inherits from the encryption interface as well, so it can name itself as the one
  // that encrypts.
  const VX::VX_SQliteDatabaseCrypt* CryptLogic() const override { return this; }
};
}  // namespace

void LocalDataManager::OnInitialize() { LIVE_LocalSaveManager::Instance().Load(localData); }
void LocalDataManager::Save() { LIVE_LocalSaveManager::Instance().Save(localData); }
}  // namespace Live
