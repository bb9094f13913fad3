// The lists of the files on the resource server and of those on the device. A worker thread reads each list once; later
// look-ups use the copy in memory. A call that comes before the worker has finished waits for it.
#pragma once

#include <unordered_map>

#include "game/framework/singleton.h"
#include "game/resources/crypted_value.h"
#include "game/resources/loading/resource_manager_logic_base.h"

namespace Live {
struct LIVE_ServerAssetData : VX::ServerAssetData {
  // 1 and 2: part of the first download; 2: also of the tutorial's. Other files are downloaded on demand.
  int first = 0;
  int size = 0;  // bytes
  FIELDS_OF(LIVE_ServerAssetData, VX::ServerAssetData, Plain(first), size)

  // Small files of the first download also come together: all those of a folder, one behind the other, as in the list.
  // This is the key of their package, "item/item_m_jp/*"; empty: the file only comes by itself.
  std::string Package() const;
  bool IsPackage() const { return key.ends_with("/*"); }
};

// The server's list, which is downloaded as a whole and never changed on the device.
class ServerFileManager final : public VX::SingletonBehaviour<ServerFileManager> {
 public:
  const LIVE_ServerAssetData* GetData(const std::string& assetKey) const;  // none when the server has no such file
  bool ExistData(const std::string& assetKey) const { return GetData(assetKey); }
  const std::vector<LIVE_ServerAssetData>& GetAllDataList() const;  // without packages
  std::vector<LIVE_ServerAssetData> GetFirstDataList() const;
  std::vector<LIVE_ServerAssetData> GetTutorialDataList() const;

  static std::string DbFilePath();
  // Replaces the list by a downloaded one. False when that is damaged; then the present list stays.
  bool Replace(const std::string& downloadedFile);
  // Downloads the server's list when its hash differs from that of the present one.
  Task BringUpToDate(std::string hash, std::function<void(VX::DownloadError)> done);

 protected:
  void OnInitialize() override;

 private:
  struct List;
  std::shared_ptr<List> list_;
};

class LocalFileManager final : public VX::SingletonBehaviour<LocalFileManager> {
 public:
  const VX::LocalAssetData* GetData(const std::string& assetKey) const;
  // The new row counts as soon as it is in the file.
  void UpdateOrInsertData(const VX::LocalAssetData& data, std::function<void(bool isStored)> done);
  void RemoveData(const std::string& assetKey);
  // Adds those of these files that are on the device as the server's list names them, although this list lacks them, as
  // after damage. They need not be downloaded again.
  Task RecognizeFiles(std::vector<LIVE_ServerAssetData> files);
  // Takes a downloaded package apart.
  Task Unpack(std::string package, std::function<void(bool isStored)> done);

  static std::string DbFilePath();
  static std::string FilePathBase();  // where the downloaded files lie
  static std::string GetFilePath(const std::string& assetKey);

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  class Store;
  struct List;
  std::shared_ptr<List> list_;
};
}  // namespace Live
