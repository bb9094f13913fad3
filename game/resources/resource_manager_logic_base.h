// What the resource manager does not know itself: which files there are, how one is fetched, and how its stored form is
// turned into what it holds.
#pragma once

#include <functional>
#include <optional>

#include "engine/task.h"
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

class VX_ResourceManagerLogicBase : public Thing {
 public:
  int64_t maxCacheFileSize = 200 << 20;  // bytes that bundles may take before unused ones go
  float deletionRate = 0.4f;             // how much of the unused goes then, at least

  virtual const ServerAssetData* GetServerAssetData(
      const std::string& assetKey) = 0;  // none: the server has no such file
  virtual const LocalAssetData* GetLocalAssetData(const std::string& assetKey) = 0;
  virtual bool RemoveLocalAssetData(const std::string& assetKey) = 0;
  virtual std::string GetLocalFilePath(const std::string& assetKey) const = 0;

  // Brings the server's file to its local path and remembers that. Calls back once, with whether it is there.
  virtual void GetServerFileAndUpdateLocalAssetData(const ServerAssetData& file, Ref<Thing> asking,
                                                    std::function<void(bool isThere)> callback,
                                                    std::function<void(int64_t received, int64_t total)> progress) = 0;
  // On workers: the stored bytes as they were before they were hidden or packed. Throws when they are damaged.
  using Convert = std::string (*)(std::string stored);
  virtual Convert ConvertBundle() const = 0;
  virtual Convert ConvertTexture() const = 0;
};
}  // namespace VX
