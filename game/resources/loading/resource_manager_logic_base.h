// The part of the resource manager that differs between games: the lists of files, the downloads, and the formats in
// which files are stored.
#pragma once

#include <functional>
#include <unordered_map>

#include "engine/assets.h"
#include "game/framework/words.h"
#include "game/resources/download_error.h"

namespace VX {
struct ServerAssetData {
  std::string key, hash;  // of the file as it is served: SHA-1, 40 lower-case digits
  FIELDS(ServerAssetData, key, hash)
};
struct LocalAssetData {
  std::string key, hash;  // as the server had it when it was downloaded
  FIELDS(LocalAssetData, key, hash)
};

using DownloadProgress = std::function<void(int64_t received, int64_t total)>;  // bytes

class VX_ResourceManagerLogicBase : public Thing {
 public:
  int64_t maxCacheFileSize = 200 << 20;  // the cache budget in bytes, beyond which unused bundles are unloaded
  float deletionRate = 0.4f;             // the least share of the unused bundles that is unloaded then
  int downloadsAtOnce = 1;

  // None when the server, or the device, does not have the file.
  virtual const ServerAssetData* GetServerAssetData(const std::string& assetKey) = 0;
  virtual const LocalAssetData* GetLocalAssetData(const std::string& assetKey) = 0;
  virtual bool RemoveLocalAssetData(const std::string& assetKey) = 0;
  virtual std::string GetLocalFilePath(const std::string& assetKey) const = 0;

  // Several files may come faster together, under the key of a package. What is not in one stays in the list.
  virtual std::vector<std::string> InPackages(std::vector<std::string> assetKeys) const { return assetKeys; }
  // Downloads the file to its local path, checks its hash and adds it to the device's list. `done` is called once.
  // Ending the task cancels the download.
  virtual Task GetServerFileAndUpdateLocalAssetData(ServerAssetData file, std::function<void(DownloadError)> done,
                                                    DownloadProgress progress) = 0;
  // Shows the error to the player, who chooses whether to try again. False when nothing can show it.
  virtual bool ShowResourceDownloadErrorDialog(const DownloadError& /*error*/,
                                               std::function<void(bool isAgain)> /*answer*/) {
    return false;
  }
  // Checks on a worker thread whether the file on the device equals the server's. The result is cached until the
  // program ends.
  Task ValidFile(ServerAssetData file, std::function<void(bool isValid)> done);

  // Functions that turn the stored bytes into those of a bundle, on a worker thread. They throw when the bytes are
  // damaged.
  virtual Bundle::Decode ConvertBundle() const = 0;
  virtual Bundle::Decode ConvertTexture() const = 0;  // of a picture file

 protected:
  void SetValid(const ServerAssetData& file) { fileConsistencyCheckCache_[file.key] = file.hash; }

 private:
  std::unordered_map<std::string, std::string> fileConsistencyCheckCache_;  // the checked hashes by asset key
};
}  // namespace VX
