#include "game/resources/file_manager.h"

#include <algorithm>
#include <filesystem>
#include <mutex>

#include "engine/job.h"
#include "engine/log.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/resources/live_file_utility.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/resources/resource_host.h"

namespace Live {
using LIVE_FileUtility::LivePersistentDataPath;
using VX::LocalAssetData;

std::string LIVE_ServerAssetData::Package() const {
  constexpr int small = 128 << 10;
  const size_t slash = key.rfind('/');
  return first && size < small && slash != key.npos && !IsPackage() ? key.substr(0, slash) + "/*" : "";
}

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
      std::ranges::copy_if(all, std::back_inserter(packages), &LIVE_ServerAssetData::IsPackage);
      std::erase_if(all, [](const LIVE_ServerAssetData& file) { return file.IsPackage(); });
      byKey.reserve(all.size() + packages.size());
      for (const auto* files : {&all, &packages})
        for (const LIVE_ServerAssetData& file : *files) byKey[file.key] = &file;
    });
    return *this;
  }
  // A downloaded list takes the place of the present one if it is sound.
  bool Replace() {
    if (!Assert(!Read().all.empty(), "{0} is no list of files", path)) return false;
    ResourceManagerLogic::PutInPlace(path, DbFilePath());  // if this fails, the next start downloads it again
    return true;
  }
  const std::string path;
  std::once_flag isBegun;
  std::vector<LIVE_ServerAssetData> all, packages;
  std::unordered_map<std::string_view, const LIVE_ServerAssetData*> byKey;
};

std::string ServerFileManager::DbFilePath() { return LivePersistentDataPath() + "/sd"; }
void ServerFileManager::OnInitialize() {
  if (!Files::Exists(DbFilePath())) return;
  list_ = std::make_shared<List>(DbFilePath());
  RunInBackground(
      this, [list = list_] { list->Read(); }, [] {});
}
bool ServerFileManager::Replace(const std::string& downloadedFile) {
  const auto fresh = std::make_shared<List>(downloadedFile);
  if (!fresh->Replace()) return false;
  list_ = fresh;
  return true;
}
Task ServerFileManager::BringUpToDate(std::string hash, std::function<void(VX::DownloadError)> done) {
  using namespace VX::Common::HashMisc;
  Answer<std::string> present;
  const auto hashOfList = [path = DbFilePath(), list = list_] {
    if (list) list->Read();
    return Files::Exists(path) ? FileHash(Algorithm::SHA1, path) : std::string();
  };
  InBackground(&present, hashOfList, std::function<void(std::string)>(present));
  if (co_await present == hash && !GetAllDataList().empty()) {
    co_await LocalFileManager::Instance()->RecognizeFiles(GetAllDataList());
    co_return done({});
  }

  if (!Assert(resourceHost, "the address of the resource server is not known yet")) co_return done({"Error"});
  const std::string fresh = DbFilePath() + ".new";
  Answer<VX::DownloadError> end;
  co_await ResourceManagerLogic::DownloadDatabase(ResourceManagerLogic::GetResourceSqliteDatabaseUrl(), hash, fresh,
                                                  end);
  if (const VX::DownloadError error = co_await end; !error.text.empty()) {
    LogWarning("the list of files: {0}", error.text);
    co_return done(error);
  }
  const auto list = std::make_shared<List>(fresh);
  Answer<bool> isSound;
  InBackground(
      &isSound, [list] { return list->Replace(); }, std::function<void(bool)>(isSound));
  if (!co_await isSound) co_return done({"ERROR_VALIDATE"});
  list_ = list;
  co_await LocalFileManager::Instance()->RecognizeFiles(GetAllDataList());
  done({});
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

// The file with the list. Only worker threads use it, for they can wait for the disk.
class LocalFileManager::Store final : public CryptDatabase {
 public:
  std::string DbFilePath() const override { return path_; }
  std::vector<LocalAssetData> Read() try {
    const std::lock_guard lock(mutex_);
    if (!Files::Exists(path_)) return {};
    isDamaged_ = std::filesystem::is_directory(path_);
    if (isDamaged_) return {};
    Database file(path_);
    isDamaged_ = !file.IsIntact();
    return isDamaged_ ? std::vector<LocalAssetData>() : TableReader(path_).Read<LocalAssetData>(file);
  } catch (...) {
    LogException(path_);  // an unreadable list counts as empty, as on a full disk
    return {};
  }
  bool Write(const std::vector<LocalAssetData>& files) {
    return Change([&] {
      for (const LocalAssetData& data : files) {
        Delete<LocalAssetData>({{"key", data.key}});
        Insert(data);
      }
    });
  }
  bool Remove(const std::string& assetKey) {
    return Change([&] { Delete<LocalAssetData>({{"key", assetKey}}); });
  }

 private:
  bool Change(const std::function<void()>& write) try {
    const std::lock_guard lock(mutex_);
    if (!file_) Open();
    ReadFrom(*file_, [&] { file_->AllOrNothing(write); });
    return true;
  } catch (const std::exception& error) {
    return Assert(false, "{0}", error.what());
  }
  void Open() {
    if (std::exchange(isDamaged_, false)) Database::Remove(path_);
    auto file = std::make_unique<Database>(path_);
    // A power failure only costs the latest rows, and RecognizeFiles finds their files.
    file->Run("PRAGMA journal_mode = WAL");
    file->Run("PRAGMA synchronous = NORMAL");
    const std::string table = Encrypt(LocalAssetData::className), key = Encrypt("key");
    file->Run(Format("CREATE TABLE IF NOT EXISTS `{0}` (`{1}` TEXT, `{2}` TEXT)", table, key, Encrypt("hash")));
    file->Run(Format("CREATE INDEX IF NOT EXISTS byKey ON `{0}` (`{1}`)", table, key));
    file_ = std::move(file);
  }

  const std::string path_ = LocalFileManager::DbFilePath();
  std::mutex mutex_;
  bool isDamaged_ = false;  // the next write begins a new file
  std::unique_ptr<Database> file_;
};

struct LocalFileManager::List {
  explicit List(std::shared_ptr<Store> store) : store(std::move(store)) {}
  List& Read() {
    std::call_once(isBegun, [this] {
      for (LocalAssetData& data : store->Read()) Put(std::move(data));
    });
    return *this;
  }
  void Put(LocalAssetData data) {
    const std::string key = data.key;
    byKey[key] = std::move(data);
  }
  const std::shared_ptr<Store> store;
  std::once_flag isBegun;
  std::unordered_map<std::string, LocalAssetData> byKey;
};

void LocalFileManager::OnInitialize() {
  list_ = std::make_shared<List>(std::make_shared<Store>());
  RunInBackground(
      this, [list = list_] { list->Read(); }, [] {});
}
void LocalFileManager::OnFinalize() {
  // SQLite waits for the disk when it closes a file.
  RunInBackground(
      nullptr, [list = std::move(list_)]() mutable { list = nullptr; }, nullptr);
}

const LocalAssetData* LocalFileManager::GetData(const std::string& assetKey) const {
  const auto& byKey = list_->Read().byKey;
  const auto found = byKey.find(assetKey);
  return found == byKey.end() ? nullptr : &found->second;
}
void LocalFileManager::UpdateOrInsertData(const LocalAssetData& data, std::function<void(bool isStored)> done) {
  InBackground(
      this, [store = list_->store, data] { return store->Write({data}); },
      [=, this](bool isStored) {
        if (isStored) list_->Read().Put(data);
        done(isStored);
      });
}
void LocalFileManager::RemoveData(const std::string& assetKey) {
  if (!list_->Read().byKey.erase(assetKey)) return;
  InBackground(
      this, [store = list_->store, assetKey] { return store->Remove(assetKey); }, [](bool) {});
}

Task LocalFileManager::RecognizeFiles(std::vector<LIVE_ServerAssetData> files) {
  Answer<> isRead;
  RunInBackground(
      &isRead, [list = list_] { list->Read(); }, isRead);
  co_await isRead;
  std::erase_if(files, [this](const LIVE_ServerAssetData& file) {
    const LocalAssetData* const known = GetData(file.key);
    return known && known->hash == file.hash;
  });
  const auto find = [store = list_->store, files = std::move(files)] {
    using namespace VX::Common::HashMisc;
    std::vector<LocalAssetData> found;
    for (const LIVE_ServerAssetData& file : files) {
      const std::string path = GetFilePath(file.key);
      std::error_code missing;
      if (std::filesystem::file_size(path, missing) == uintmax_t(file.size) &&
          FileHash(Algorithm::SHA1, path) == file.hash)
        found.push_back({file.key, file.hash});
    }
    if (!found.empty()) store->Write(found);
    return found;
  };
  Answer<std::vector<LocalAssetData>> end;
  InBackground(&end, find, std::function<void(std::vector<LocalAssetData>)>(end));
  const std::vector<LocalAssetData> found = co_await end;
  for (const LocalAssetData& data : found) list_->Read().Put(data);
}

Task LocalFileManager::Unpack(std::string package, std::function<void(bool isStored)> done) {
  std::vector<LIVE_ServerAssetData> files;
  std::ranges::copy_if(ServerFileManager::Instance()->GetAllDataList(), std::back_inserter(files),
                       [&](const LIVE_ServerAssetData& file) { return file.Package() == package; });
  const auto write = [path = GetFilePath(package), files] {
    const std::string all = Files::Read(path).value_or("");
    size_t at = 0;
    for (const LIVE_ServerAssetData& file : files) {
      if (!Files::Write(GetFilePath(file.key),
                        std::string_view(all).substr(std::min(at, all.size()), size_t(file.size))))
        return false;
      at += size_t(file.size);
    }
    return Files::Remove(path);
  };
  Answer<bool> isWritten;
  InBackground(&isWritten, write, std::function<void(bool)>(isWritten));
  const bool isStored = co_await isWritten;
  if (isStored) co_await RecognizeFiles(std::move(files));  // checks each of them
  done(isStored);
}
}  // namespace Live
