#include "game/resources/loading/resource_manager_logic.h"

#include <filesystem>
#include <map>

#include "engine/archive.h"
#include "engine/files.h"
#include "engine/job.h"
#include "engine/log.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/network_manager.h"
#include "game/framework/settings.h"
#include "game/resources/crypted_value.h"
#include "game/resources/file_manager.h"
#include "game/resources/resource_host.h"

namespace Live {
using VX::Common::HashMisc::Algorithm;
ResourceHost* resourceHost = nullptr;
DownloadView* downloadView = nullptr;

ResourceManagerLogic::ResourceManagerLogic() {
  maxCacheFileSize = 150 << 20;
  // Twice the number of connections, so that none is idle until the next frame.
  VX::VX_NetworkManager::Instance()->SetMaxBackgroundThreadsCount(5);
  downloadsAtOnce = 10;
}

// ---- the two lists

const VX::ServerAssetData* ResourceManagerLogic::GetServerAssetData(const std::string& assetKey) {
  return ServerFileManager::Instance()->GetData(assetKey);
}
const VX::LocalAssetData* ResourceManagerLogic::GetLocalAssetData(const std::string& assetKey) {
  return LocalFileManager::Instance()->GetData(assetKey);
}
bool ResourceManagerLogic::RemoveLocalAssetData(const std::string& assetKey) {
  LocalFileManager::Instance()->RemoveData(assetKey);
  return true;
}
std::string ResourceManagerLogic::GetLocalFilePath(const std::string& assetKey) const {
  return LocalFileManager::GetFilePath(assetKey);
}

// ---- downloads

// A running request. It is aborted and its temporary file is deleted, however the task ends.
namespace {
struct Sent {
  explicit Sent(VX::VX_NetworkManager::Request request) : request(std::move(request)) {
    VX::VX_NetworkManager::Instance()->SendBackground(this->request);
  }
  ~Sent() {
    request->Abort();
    request->CleanUp();
  }
  Sent(const Sent&) = delete;
  const VX::VX_NetworkManager::Request request;
};
}  // namespace

static bool IsStorageLow() { return Files::FreeMegabytes() <= ResourceManagerLogic::LowStorageWarningMB; }
static VX::DownloadError ErrorOf(const VX::VX_HttpRequest& request) {
  if (request.HasError()) {
    const VX::VX_HttpRequestState error = request.GetError();
    const std::string name = NameOf(error);
    // A full disk has room again when the part that was received is gone.
    const bool isFull = error == VX::VX_HttpRequestState::StorageOverflow;
    return {name.empty() ? std::to_string(int(error)) : name, isFull || (request.WriteBackError() && IsStorageLow())};
  }
  if (request.GetHttpStatus() >= 400) return {std::to_string(request.GetHttpStatus())};
  return {};
}

bool ResourceManagerLogic::PutInPlace(const std::string& from, const std::string& path) {
  if (std::error_code ignored; std::filesystem::is_directory(path, ignored)) Files::Remove(path);
  return Files::Move(from, path);
}

static constexpr int64_t unknownSize = 256 << 20;

Task ResourceManagerLogic::DownloadFile(std::string url, std::string hash, int64_t size, std::string path,
                                        std::function<void(VX::DownloadError)> done, VX::DownloadProgress progress) {
  const auto network = VX::VX_NetworkManager::Instance();
  Answer<> end;
  const auto request = network->CreateRequest(
      std::move(url), &end, [told = std::function<void()>(end)](auto&, auto&) { told(); },
      [progress](auto&, int64_t received, int64_t total) {
        if (progress) progress(received, total);
      });
  request->useTemporaryFile = true;
  request->responseTimeout = 30;
  request->mostBytes = size + (1 << 16);  // leaves room for the text of an error page
  const Sent sent(request);
  co_await end;
  VX::DownloadError error = ErrorOf(*request);
  if (!error.text.empty()) co_return done(error);

  // The error names are those of the game server.
  Answer<std::string> stored;
  // The file belongs to the check, which comes to its end even if nobody waits for it any more.
  const auto check = [from = request->TakeFile(), hash, path]() -> std::string {
    if (VX::Common::HashMisc::FileHash(Algorithm::SHA1, from) != hash) return Files::Remove(from), "ERROR_VALIDATE";
    return PutInPlace(from, path) ? "" : "ERROR_DISK_WRITE";
  };
  InBackground(&stored, check, std::function<void(std::string)>(stored));
  error.text = co_await stored;
  error.isStorageFull = error.text == "ERROR_DISK_WRITE" && IsStorageLow();
  done(error);
}

static void ShowDownload(int64_t received, int64_t total) {
  if (downloadView) downloadView->ShowDownload(received, total);
}
Task ResourceManagerLogic::DownloadDatabase(std::string url, std::string hash, std::string path,
                                            std::function<void(VX::DownloadError)> done) {
  struct Shown {
    ~Shown() { ShowDownload(0, 0); }
  };
  const Shown shown;
  co_await DownloadFile(std::move(url), std::move(hash), unknownSize, std::move(path), std::move(done), ShowDownload);
}

// The progress on the loading screen: all files since the last moment without any download, finished ones included.
namespace {
class Coming {
 public:
  explicit Coming(int64_t size) : size_(size) {
    ++count;
    totalOfAll += size;
    Show();
  }
  ~Coming() {
    Receive(size_);
    if (--count) return;
    receivedOfAll = totalOfAll = 0;
    Show();
  }
  Coming(const Coming&) = delete;
  void Receive(int64_t received) {
    received = std::min(received, size_);
    receivedOfAll += received - std::exchange(received_, received);
    Show();
  }

 private:
  static void Show() { ShowDownload(receivedOfAll, totalOfAll); }
  static inline int count = 0;
  static inline int64_t receivedOfAll = 0, totalOfAll = 0;
  const int64_t size_;
  int64_t received_ = 0;
};
}  // namespace

// A package is worth it when most of it is missing.
std::vector<std::string> ResourceManagerLogic::InPackages(std::vector<std::string> assetKeys) const {
  const Ref<ServerFileManager> list = ServerFileManager::Instance();
  const auto packageOf = [&](const std::string& key) {
    const LIVE_ServerAssetData* const file = list->GetData(key);
    return file ? list->GetData(file->Package()) : nullptr;
  };
  std::map<const LIVE_ServerAssetData*, int> missing;  // bytes
  for (const std::string& key : assetKeys)
    if (const auto* const package = packageOf(key)) missing[package] += list->GetData(key)->size;
  std::erase_if(missing, [](const auto& one) { return one.second < one.first->size / 2; });
  std::erase_if(assetKeys, [&](const std::string& key) { return missing.contains(packageOf(key)); });
  for (const auto& [package, bytes] : missing) assetKeys.push_back(package->key);
  return assetKeys;
}

Task ResourceManagerLogic::GetServerFileAndUpdateLocalAssetData(VX::ServerAssetData file,
                                                                std::function<void(VX::DownloadError)> done,
                                                                VX::DownloadProgress progress) {
  if (!Assert(resourceHost, "the address of the resource server is not known yet"))
    co_return done({NameOf(VX::VX_HttpRequestState::Error)});
  const LIVE_ServerAssetData* const listed = ServerFileManager::Instance()->GetData(file.key);
  Coming coming(listed ? listed->size : 0);
  Answer<VX::DownloadError> end;
  const int64_t size = listed && listed->size > 0 ? listed->size : unknownSize;
  co_await DownloadFile(GetResourceUrlBy(file.key), file.hash, size, GetLocalFilePath(file.key), end,
                        [&](int64_t received, int64_t total) {
                          coming.Receive(received);
                          if (progress) progress(received, total);
                        });
  VX::DownloadError error = co_await end;
  if (error.text.empty()) {
    SetValid(file);
    Answer<bool> isStored;
    if (listed && listed->IsPackage()) co_await LocalFileManager::Instance()->Unpack(file.key, isStored);
    else LocalFileManager::Instance()->UpdateOrInsertData({file.key, file.hash}, isStored);
    if (!co_await isStored) error = {"ERROR_SQLITE", IsStorageLow()};
  }
  done(error);
}

bool ResourceManagerLogic::ShowResourceDownloadErrorDialog(const VX::DownloadError& error,
                                                           std::function<void(bool isAgain)> answer) {
  return downloadView && downloadView->ShowError(error, std::move(answer));
}

// ---- file formats

Bundle::Decode ResourceManagerLogic::ConvertBundle() const {
  return [](std::string stored) {
    CryptedValue::XORLenZebra(stored);
    return stored;
  };
}
Bundle::Decode ResourceManagerLogic::ConvertTexture() const {
  return [](std::string stored) {
    CryptedValue::XORLenZebra(stored);
    return Bundle::OfPicture(stored);
  };
}

std::optional<std::string> ResourceManagerLogic::GetTextFileBytes(const std::string& path) {
  const auto stored = Files::Exists(path) ? Files::Read(path) : std::nullopt;
  if (!stored) return {};
  std::optional<std::string> bytes = Archive::ReadFirst(*stored, VX::Settings::Get().archivePassword);
  if (bytes) return bytes;
  LogError("{0} cannot be unpacked", path);
  if (path.starts_with(LocalFileManager::FilePathBase())) Files::Remove(path);
  return {};
}
std::optional<std::string> ResourceManagerLogic::GetTextFileStr(const std::string& path) {
  auto text = GetTextFileBytes(path);
  if (text && text->empty()) text.reset();
  return text;
}
}  // namespace Live
