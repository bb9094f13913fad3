#include "game/resources/file_manager.h"

#include <algorithm>

#include "engine/job.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/debug.h"
#include "game/framework/sqlite_manager.h"
#include "game/resources/live_file_utility.h"
#include "game/resources/resource_host.h"
#include "game/resources/resource_manager_logic.h"

namespace Live {
using LIVE_FileUtility::LivePersistentDataPath;
using VX::VX_SQLiteManager;

namespace {
class FileDatabase final : public CryptDatabase {
 public:
  FileDatabase(std::string path, std::vector<const Table*> tables)
      : path_(std::move(path)), tables_(std::move(tables)) {}
  ~FileDatabase() override { VX_SQLiteManager::Instance().Close(path_); }
  // Else a frame would wait for the disk at each write. What a power failure takes was written in vain, no more.
  void WriteFast() {
    Open().Run("PRAGMA journal_mode = WAL");
    Open().Run("PRAGMA synchronous = NORMAL");
  }
  std::string DbFilePath() const override { return path_; }
  std::vector<const Table*> Tables() const override { return tables_; }

 private:
  const std::string path_;
  const std::vector<const Table*> tables_;
};
}  // namespace

// ---- the server's list

static std::vector<LIVE_ServerAssetData> ReadList(const std::string& path) try {
  return *FileDatabase(path, {}).FetchAll<LIVE_ServerAssetData>().List();
} catch (...) {
  LogException(path);
  return {};
}

std::string ServerFileManager::DbFilePath() { return LivePersistentDataPath() + "/sd"; }
void ServerFileManager::OnInitialize() {
  if (Files::Exists(DbFilePath())) Take(ReadList(DbFilePath()));
}
void ServerFileManager::Take(std::vector<LIVE_ServerAssetData> list) {
  list_ = std::move(list);
  byKey_.clear();
  for (const LIVE_ServerAssetData& file : list_) byKey_[file.key] = &file;
}

bool ServerFileManager::Replace(const std::string& downloadedFile) {
  std::vector<LIVE_ServerAssetData> list = ReadList(downloadedFile);
  if (!VX::VX_Debug::Assert(!list.empty(), downloadedFile + " is no list of files")) return false;
  Files::Move(downloadedFile, DbFilePath());  // else the next start fetches it again
  Take(std::move(list));
  return true;
}
Task ServerFileManager::BringUpToDate(std::string hash, std::function<void(bool isUpToDate)> done) {
  using namespace VX::Common::HashMisc;
  Answer<std::string> present;
  const auto hashOfList = [path = DbFilePath()] {
    return Files::Exists(path) ? FileHash(Algorism::SHA1, path) : std::string();
  };
  InBackground(&present, hashOfList, std::function<void(std::string)>(present));
  if (co_await present == hash && !list_.empty()) co_return done(true);

  if (!VX::VX_Debug::Assert(resourceHost, "the address of the resource server is not known yet")) co_return done(false);
  const std::string fresh = DbFilePath() + ".new";
  Answer<VX::DownloadError> end;
  co_await ResourceManagerLogic::DownloadFile(ResourceManagerLogic::GetResourceSqliteDatabaseUrl(), hash, fresh, end);
  const VX::DownloadError error = co_await end;
  if (!error.text.empty()) LogError("the list of files: {0}", error.text);
  done(error.text.empty() && Replace(fresh));
}

const LIVE_ServerAssetData* ServerFileManager::GetData(const std::string& assetKey) const {
  const auto found = byKey_.find(assetKey);
  return found == byKey_.end() ? nullptr : found->second;
}
static std::vector<LIVE_ServerAssetData> Those(const std::vector<LIVE_ServerAssetData>& list, int least) {
  std::vector<LIVE_ServerAssetData> those;
  std::ranges::copy_if(list, std::back_inserter(those),
                       [&](const auto& file) { return file.first >= least && file.first <= 2; });
  return those;
}
std::vector<LIVE_ServerAssetData> ServerFileManager::GetFirstDataList() const { return Those(list_, 1); }
std::vector<LIVE_ServerAssetData> ServerFileManager::GetTutorialDataList() const { return Those(list_, 2); }

// ---- the device's list

std::string LocalFileManager::DbFilePath() { return LivePersistentDataPath() + "/rd"; }
std::string LocalFileManager::FilePathBase() { return LivePersistentDataPath() + "/r"; }
std::string LocalFileManager::GetFilePath(const std::string& assetKey) {
  return FilePathBase() + "/" + ResourceManagerLogic::GetResourceUrlFileName(assetKey);
}

void LocalFileManager::OnInitialize() try {
  const auto database = std::make_shared<FileDatabase>(DbFilePath(), std::vector{&TableOf<VX::LocalAssetData>()});
  database_ = database;
  if (Files::Exists(DbFilePath()) && !Database(DbFilePath()).IsIntact()) Database::Remove(DbFilePath());
  database->WriteFast();
  for (const VX::LocalAssetData& file : database->FetchAll<VX::LocalAssetData>()) byKey_[file.key] = file;
} catch (...) {
  LogException(DbFilePath());  // what cannot be read now, as on a full disk, counts as not there
}

const VX::LocalAssetData* LocalFileManager::GetData(const std::string& assetKey) const {
  const auto found = byKey_.find(assetKey);
  return found == byKey_.end() ? nullptr : &found->second;
}
bool LocalFileManager::UpdateOrInsertData(const VX::LocalAssetData& data) try {
  if (byKey_.contains(data.key)) database_->Update(data, {{"key", data.key}});
  else database_->Insert(data);
  byKey_[data.key] = data;
  return true;
} catch (const std::exception& error) {
  return VX::VX_Debug::Assert(false, error.what());
}
bool LocalFileManager::RemoveData(const std::string& assetKey) try {
  if (byKey_.erase(assetKey)) database_->Delete<VX::LocalAssetData>({{"key", assetKey}});
  return true;
} catch (const std::exception& error) {
  return VX::VX_Debug::Assert(false, error.what());
}
}  // namespace Live
