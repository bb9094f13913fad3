// What the resource manager does not know itself: which files there are, how one is fetched, and how its stored form is
// turned into what it holds.
#pragma once

#include <functional>
#include <unordered_map>

#include "engine/assets.h"
#include "game/framework/words.h"

namespace VX {
struct ServerAssetData {
  std::string key, hash;  // of the file as it is served: SHA-1, 40 lower-case digits
  FIELDS(ServerAssetData, key, hash)
};
struct LocalAssetData {
  std::string key, hash;  // as the server had it when it was downloaded
  FIELDS(LocalAssetData, key, hash)
};

// Why a file could not be had.
struct DownloadError {
  std::string text;  // for the player; empty: it is there
  bool isStorageFull = false;
};
using DownloadProgress = std::function<void(int64_t received, int64_t total)>;  // bytes

class VX_ResourceManagerLogicBase : public Thing {
 public:
  int64_t maxCacheFileSize = 200 << 20;  // bytes that bundles may take before unused ones go
  float deletionRate = 0.4f;             // how much of the unused goes then, at least
  int downloadsAtOnce = 1;

  // None: the server has no such file, or the device has not.
  virtual const ServerAssetData* GetServerAssetData(const std::string& assetKey) = 0;
  virtual const LocalAssetData* GetLocalAssetData(const std::string& assetKey) = 0;
  virtual bool RemoveLocalAssetData(const std::string& assetKey) = 0;
  virtual std::string GetLocalFilePath(const std::string& assetKey) const = 0;

  // Brings the server's file to its local path, whole and as its hash says, and remembers that. Tells once how it went.
  // Ended before, it gives the download up.
  virtual Task GetServerFileAndUpdateLocalAssetData(ServerAssetData file, std::function<void(DownloadError)> done,
                                                    DownloadProgress progress) = 0;
  // Tells the player, and calls `retry` when he has read it. False: there is nobody to tell.
  virtual bool ShowResourceDownloadErrorDialog(const DownloadError& /*error*/, std::function<void()> /*retry*/) {
    return false;
  }
  // Whether the file on the device is as the server has it. A worker looks, once while the program runs.
  Task ValidFile(ServerAssetData file, std::function<void(bool isValid)> done);

  // On workers: the stored bytes as a bundle, before they were hidden or packed. Throws when they are no good.
  virtual Bundle::Decode ConvertBundle() const = 0;
  virtual Bundle::Decode ConvertTexture() const = 0;  // of a picture file

 protected:
  void SetValid(const ServerAssetData& file) { fileConsistencyCheckCache_[file.key] = file.hash; }

 private:
  std::unordered_map<std::string, std::string> fileConsistencyCheckCache_;  // hashes that were found right, by key
};
}  // namespace VX
