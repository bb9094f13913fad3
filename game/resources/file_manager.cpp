#include "game/resources/file_manager.h"

#include <algorithm>
#include <filesystem>
#include <mutex>

#include "engine/job.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/debug.h"
#include "game/framework/sqlite_manager.h"
#include "game/resources/live_file_utility.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/resources/resource_host.h"

namespace Live {
using LIVE_FileUtility::LivePersistentDataPath;
using VX::VX_SQLiteManager;

// Reads a whole table. Any thread.
namespace {
class TableReader final : public CryptDatabase {
 public:
  explicit TableReader(std::string path) : path_(std::move(path)) {}
  template <class Row> std::vector<Row> Read(Database& file) {
    std::vector<Row> rows;
    ReadFrom(file, [&] { rows = *FetchAll<Row>().List(); });
    return rows;
  }
  std::string DbFilePath() const override { return path_; }

 private:
  const std::string path_;
};
}  // namespace

// ---- the server's list

struct ServerFileManager::List {
  explicit List(std::string path) : path(std::move(path)) {}
  const List& Read() {
    std::call_once(isBegun, [this] {
      try {
        Database file(path);
        all = TableReader(path).Read<LIVE_ServerAssetData>(file);
      } catch (...) {
        LogException(path);
      }
      byKey.reserve(all.size());
      for (const LIVE_ServerAssetData& file : all) byKey[file.key] = &file;
    });
    return *this;
  }
  const std::string path;
  std::once_flag isBegun;
  std::vector<LIVE_ServerAssetData> all;
  std::unordered_map<std::string_view, const LIVE_ServerAssetData*> byKey;
};

std::string ServerFileManager::DbFilePath() { return LivePersistentDataPath() + "/sd"; }
void ServerFileManager::OnInitialize() {
  if (!Files::Exists(DbFilePath())) return;
  list_ = std::make_shared<List>(DbFilePath());
  RunInBackground(
      this, [list = list_] { list->Read(); }, [] {});
}
bool ServerFileManager::Take(std::shared_ptr<List> fresh) {
  if (!VX::VX_Debug::Assert(!fresh->Read().all.empty(), fresh->path + " is no list of files")) return false;
  ResourceManagerLogic::PutInPlace(fresh->path, DbFilePath());  // if this fails, the next start downloads it again
  list_ = std::move(fresh);
  return true;
}
bool ServerFileManager::Replace(const std::string& downloadedFile) {
  return Take(std::make_shared<List>(downloadedFile));
}
Task ServerFileManager::BringUpToDate(std::string hash, std::function<void(VX::DownloadError)> done) {
  using namespace VX::Common::HashMisc;
  Answer<std::string> present;
  const auto hashOfList = [path = DbFilePath(), list = list_] {
    if (list) list->Read();
    return Files::Exists(path) ? FileHash(Algorithm::SHA1, path) : std::string();
  };
  InBackground(&present, hashOfList, std::function<void(std::string)>(present));
  if (co_await present == hash && !GetAllDataList().empty()) co_return done({});

  if (!VX::VX_Debug::Assert(resourceHost, "the address of the resource server is not known yet"))
    co_return done({"Error"});
  const std::string fresh = DbFilePath() + ".new";
  Answer<VX::DownloadError> end;
  co_await ResourceManagerLogic::DownloadDatabase(ResourceManagerLogic::GetResourceSqliteDatabaseUrl(), hash, fresh,
                                                  end);
  if (const VX::DownloadError error = co_await end; !error.text.empty()) {
    LogError("the list of files: {0}", error.text);
    co_return done(error);
  }
  const auto list = std::make_shared<List>(fresh);
  Answer<> read;
  RunInBackground(
      &read, [list] { list->Read(); }, read);
  co_await read;
  done({Take(list) ? "" : "ERROR_VALIDATE"});
}

const std::vector<LIVE_ServerAssetData>& ServerFileManager::GetAllDataList() const {
  static const std::vector<LIVE_ServerAssetData> none;
  return list_ ? list_->Read().all : none;
}
const LIVE_ServerAssetData* ServerFileManager::GetData(const std::string& assetKey) const {
  if (!list_) return nullptr;
  const auto& byKey = list_->Read().byKey;
  const auto found = byKey.find(assetKey);
  return found == byKey.end() ? nullptr : found->second;
}
static std::vector<LIVE_ServerAssetData> Those(const std::vector<LIVE_ServerAssetData>& list, int least) {
  std::vector<LIVE_ServerAssetData> those;
  std::ranges::copy_if(list, std::back_inserter(those),
                       [&](const auto& file) { return file.first >= least && file.first <= 2; });
  return those;
}
std::vector<LIVE_ServerAssetData> ServerFileManager::GetFirstDataList() const { return Those(GetAllDataList(), 1); }
std::vector<LIVE_ServerAssetData> ServerFileManager::GetTutorialDataList() const { return Those(GetAllDataList(), 2); }

// ---- the device's list

std::string LocalFileManager::DbFilePath() { return LivePersistentDataPath() + "/rd"; }
std::string LocalFileManager::FilePathBase() { return LivePersistentDataPath() + "/r"; }
std::string LocalFileManager::GetFilePath(const std::string& assetKey) {
  return FilePathBase() + "/" + ResourceManagerLogic::GetResourceUrlFileName(assetKey);
}

struct LocalFileManager::List {
  List& Read() {
    std::call_once(isBegun, [this] {
      const std::string path = DbFilePath();
      if (!Files::Exists(path)) return;
      try {
        isIntact = !std::filesystem::is_directory(path);
        if (!isIntact) return;
        Database file(path);
        isIntact = file.IsIntact();
        if (!isIntact) return;
        for (VX::LocalAssetData& data : TableReader(path).Read<VX::LocalAssetData>(file))
          byKey[data.key] = std::move(data);
      } catch (...) {
        LogException(path);  // an unreadable list counts as empty, as on a full disk
      }
    });
    return *this;
  }
  std::once_flag isBegun;
  bool isIntact = true;
  std::unordered_map<std::string, VX::LocalAssetData> byKey;
};

namespace {
class FileDatabase final : public CryptDatabase {
 public:
  FileDatabase() {
    // Otherwise a frame would wait for the disk at each write. A power failure only costs the latest downloads.
    Open().Run("PRAGMA journal_mode = WAL");
    Open().Run("PRAGMA synchronous = NORMAL");
    const Table& table = *Tables()[0];
    Open().Run(Format("CREATE INDEX IF NOT EXISTS byKey ON `{0}` (`{1}`)", Encrypt(table.name), Encrypt("key")));
  }
  ~FileDatabase() override { VX_SQLiteManager::Instance()->Close(DbFilePath()); }
  std::string DbFilePath() const override { return LocalFileManager::DbFilePath(); }
  std::vector<const Table*> Tables() const override { return {&TableOf<VX::LocalAssetData>()}; }
};
}  // namespace

void LocalFileManager::OnInitialize() {
  list_ = std::make_shared<List>();
  RunInBackground(
      this, [list = list_] { list->Read(); }, [] {});
}
CryptDatabase& LocalFileManager::Store() {
  if (!std::exchange(list_->Read().isIntact, true)) Database::Remove(DbFilePath());
  if (!database_) database_ = std::make_shared<FileDatabase>();
  return *database_;
}

const VX::LocalAssetData* LocalFileManager::GetData(const std::string& assetKey) const {
  const auto& byKey = list_->Read().byKey;
  const auto found = byKey.find(assetKey);
  return found == byKey.end() ? nullptr : &found->second;
}
bool LocalFileManager::UpdateOrInsertData(const VX::LocalAssetData& data) try {
  CryptDatabase& store = Store();
  if (GetData(data.key)) store.Update(data, {{"key", data.key}});
  else store.Insert(data);
  list_->byKey[data.key] = data;
  return true;
} catch (const std::exception& error) {
  return VX::VX_Debug::Assert(false, error.what());
}
bool LocalFileManager::RemoveData(const std::string& assetKey) try {
  if (list_->Read().byKey.erase(assetKey)) Store().Delete<VX::LocalAssetData>({{"key", assetKey}});
  return true;
} catch (const std::exception& error) {
  return VX::VX_Debug::Assert(false, error.what());
}
}  // namespace Live
