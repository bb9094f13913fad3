#include "game/data/master/master_data_database.h"

#include "engine/job.h"
#include "game/data/master/master_column.h"
#include "game/data/master/tables/common.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/sqlite_manager.h"
#include "game/resources/live_file_utility.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
std::string MasterDataDatabase::DB_FILEPATH() { return LIVE_FileUtility::LivePersistentDataPath() + "/md"; }

// What is no database is deleted, so that it is downloaded again. Until then all tables are empty. Other damage is
// found at the login, when the hash of the file is compared.
void MasterDataDatabase::OnInitialize() {
  const std::string path = DbFilePath();
  if (!Files::Exists(path)) return LogWarning("there is no master data yet");
  try {
    isThere_ = CryptDatabase::ExistTable<MasterCommon>();
  } catch (...) {
    LogException(path);
  }
  if (isThere_) return;
  LogError("{0} is no master data", path);
  VX::VX_SQLiteManager::Instance()->Close(path);
  Database::Remove(path);
}

void MasterDataDatabase::Try(std::string_view table, const std::function<void()>& read) const try {
  if (isThere_) read();
} catch (...) {
  LogException(table);
}

Task MasterDataDatabase::BringUpToDate(std::string hash, std::function<void(VX::DownloadError)> done) {
  using namespace VX::Common::HashMisc;
  const std::string path = DB_FILEPATH();
  Answer<std::string> present;
  const auto hashOfFile = [path] { return Files::Exists(path) ? FileHash(Algorithm::SHA1, path) : std::string(); };
  InBackground(&present, hashOfFile, std::function<void(std::string)>(present));
  if (co_await present == hash) co_return done({});
  Answer<VX::DownloadError> end;
  co_await ResourceManagerLogic::DownloadDatabase(ResourceManagerLogic::GetMasterDataSqliteDatabaseUrl(), hash, path,
                                                  end);
  const VX::DownloadError error = co_await end;
  if (error.text.empty()) RemoveInstance();
  else LogError("the master data: {0}", error.text);
  done(error);
}

const Field* MasterDataDatabase::FieldOf(const Table& table, std::string_view column) const {
  return FieldOfColumn(table, column);
}
}  // namespace Live

template void VX::Singleton<Live::MasterDataDatabase>::Create();
