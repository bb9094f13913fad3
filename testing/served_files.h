// The files of the resource server, for tests and benchmarks without one. They are read where they were packed.
//
//   const ServedFiles files;
#pragma once

#include <map>

#include "engine/files.h"
#include "testing/resource_files.h"

namespace Live {
class ServedFiles {
 public:
  ServedFiles() { VX::VX_ResourceManager::Instance()->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new Logic)); }

 private:
  class Logic final : public VX::VX_ResourceManagerLogicBase {
   public:
    const VX::ServerAssetData* GetServerAssetData(const std::string& assetKey) override { return Find(assetKey); }
    const VX::LocalAssetData* GetLocalAssetData(const std::string& assetKey) override {
      const VX::ServerAssetData* const file = Find(assetKey);
      local_ = file ? VX::LocalAssetData{file->key, file->hash} : VX::LocalAssetData();
      return file ? &local_ : nullptr;
    }
    bool RemoveLocalAssetData(const std::string&) override { return false; }
    std::string GetLocalFilePath(const std::string& assetKey) const override {
      return Files::BuiltIn("") + "../served/" + ResourceManagerLogic::GetResourceUrlFileName(assetKey);
    }
    Task GetServerFileAndUpdateLocalAssetData(VX::ServerAssetData, std::function<void(VX::DownloadError)> done,
                                              VX::DownloadProgress) override {
      done({"there is no server"});
      co_return;
    }
    Bundle::Decode ConvertBundle() const override { return Hidden; }
    Bundle::Decode ConvertTexture() const override {
      return [](std::string stored) { return Bundle::OfPicture(Hidden(std::move(stored))); };
    }

   private:
    const VX::ServerAssetData* Find(const std::string& assetKey) {
      const auto [file, isNew] = files_.try_emplace(assetKey);
      if (const std::string path = GetLocalFilePath(assetKey); isNew && Files::Exists(path))
        file->second = {assetKey, Sha1(Files::Read(path).value_or(""))};
      return file->second.hash.empty() ? nullptr : &file->second;
    }
    std::map<std::string, VX::ServerAssetData> files_;
    VX::LocalAssetData local_;
  };
};
}  // namespace Live
