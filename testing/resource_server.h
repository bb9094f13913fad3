// A resource server on this machine for tests and benchmarks, and a player who reads dialogs.
#pragma once

#include <map>
#include <mutex>
#include <set>

#include "game/framework/network_manager.h"
#include "game/resources/resource_host.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "testing/local_server.h"
#include "testing/resource_files.h"

namespace Live {
// Serves files from memory over HTTP and plays the host and the download view for the game's
// resource code. Put adds files, Publish writes and serves the list that names them, and
// BringUpToDate lets the game fetch that list. Break makes the next requests for a file go wrong
// in a chosen way. The server's threads answer while the test makes frames, so the mutex guards
// the served files and the counters, and the switches are atomic.
class ResourceServer : public ResourceHost, public DownloadView {
 public:
  ResourceServer() {
    server_.Get("/r/.*", [this](const httplib::Request& request, httplib::Response& response) {
      const std::lock_guard lock(mutex_);
      // Drops "/r/", so that "/r/abc" asks for "abc". Requests for unknown files count as well.
      const std::string name = request.path.substr(3);
      ++asked[name];
      const auto file = files_.find(name);
      if (file == files_.end()) {
        response.status = 404;
        return;
      }
      // A copy, because the provider runs after the lock is gone, when Put may already have
      // replaced the file.
      const std::string bytes = file->second;
      // Each request uses up one fault: after Break with times 2, two requests go wrong and the
      // third gets the whole file.
      const Fault fault = faults[name] > 0 && faults[name]-- ? faultOf[name] : Fault::None;
      response.set_content_provider(
          bytes.size(), "a/b", [this, bytes, fault](size_t from, size_t size, httplib::DataSink& sink) {
            constexpr std::chrono::milliseconds moment(1);
            while (isSlow || (fault == Fault::Silence && isFaulty)) std::this_thread::sleep_for(moment);
            // One byte per millisecond, until the test clears isFaulty; the rest then comes at
            // full speed.
            if (fault == Fault::Drops && isFaulty) {
              std::this_thread::sleep_for(moment);
              return sink.write(&bytes[from], 1);
            }
            // Of 1000 bytes, the first call sends at most 501. The next one starts behind the
            // middle and gives up, so the download ends early.
            if (fault == Fault::Cut && from >= bytes.size() / 2) return false;
            std::string part = bytes.substr(from, std::min<size_t>(size, bytes.size() / 2 + 1));
            // One flipped bit leaves the size as it was, so only the contents or their hash show
            // the damage.
            if (fault == Fault::Damage) part[part.size() / 2] ^= 1;
            return sink.write(part.data(), part.size());
          });
    });
    // Comes first, because ResourceUrl needs the port that Start finds.
    server_.Start();
    resourceHost = this;
    downloadView = this;
    VX::VX_ResourceManager::Instance()->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new ResourceManagerLogic));
  }
  ~ResourceServer() override {
    // Releases handlers that still wait in the loop above; otherwise the server could not join its
    // threads.
    isSlow = isFaulty = false;
    resourceHost = nullptr;
    downloadView = nullptr;
  }

  enum class Fault { None, Cut, Damage, Silence, Drops };  // the last two, as long as isFaulty
  void Put(const std::string& assetKey, const std::string& bytes, int first = 0) {
    const std::lock_guard lock(mutex_);
    files_[ResourceManagerLogic::GetResourceUrlFileName(assetKey)] = bytes;
    // A key has one row in the list, so a second Put replaces the first. The game learns of the
    // new hash only from the next Publish.
    std::erase_if(list_, [&](const auto& file) { return file.key == assetKey; });
    LIVE_ServerAssetData& file = list_.emplace_back();
    file.key = assetKey;
    file.hash = Sha1(bytes);
    file.first = first;
    file.size = int(bytes.size());
  }
  void Break(const std::string& assetKey, Fault fault, int times) {
    const std::lock_guard lock(mutex_);
    const std::string name = ResourceManagerLogic::GetResourceUrlFileName(assetKey);
    faultOf[name] = fault;
    faults[name] = times;
  }
  int Asked(const std::string& assetKey) {
    const std::lock_guard lock(mutex_);
    return asked[ResourceManagerLogic::GetResourceUrlFileName(assetKey)];
  }
  // Writes the list of all files, serves it, and returns its hash.
  std::string Publish() {
    WriteFileList(Files::Saved("list"), list_);
    const std::string bytes = *Files::Read(Files::Saved("list"));
    const std::lock_guard lock(mutex_);
    files_[ResourceManagerLogic::GetResourceSqliteFileName()] = bytes;
    return Sha1(bytes);
  }
  bool BringUpToDate() {
    Answer<VX::DownloadError> end;
    // The task goes on by one step per frame until it is over; an empty error text then means
    // success.
    Task task = ServerFileManager::Instance()->BringUpToDate(Publish(), end);
    return StepUntil([&] { return !task.Step(); }) && end.Result().text.empty();
  }

  // Time stands still meanwhile, so that no request times out.
  static bool StepUntil(auto holds) { return engine::StepUntil(holds, Now.real); }

  std::string ResourceUrl() const override { return const_cast<Server&>(server_).At("/r/"); }
  std::string MasterUrl() const override { return ResourceUrl(); }
  void ShowDownload(int64_t received, int64_t total) override { shown = {received, total}; }
  // With readsErrors the answer is kept in confirm, for the test to call later. Without it, the
  // result false tells that nobody will answer.
  bool ShowError(const VX::DownloadError& error, std::function<void(bool isAgain)> answer) override {
    errors.insert(error.text);
    if (readsErrors) confirm = std::move(answer);
    return readsErrors;
  }
  bool readsErrors = false;
  std::multiset<std::string> errors;
  std::function<void(bool isAgain)> confirm;
  std::pair<int64_t, int64_t> shown;
  std::atomic<bool> isSlow = false, isFaulty = true;

 private:
  std::mutex mutex_;
  std::map<std::string, std::string> files_;
  std::map<std::string, int> asked, faults;
  std::map<std::string, Fault> faultOf;
  std::vector<LIVE_ServerAssetData> list_;
  // Declared last and so destroyed first: its threads are joined while the mutex and the maps
  // still exist.
  Server server_;
};
}  // namespace Live
