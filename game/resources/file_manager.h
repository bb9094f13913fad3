// The two lists of downloaded files: what the resource server offers, and what the device has of it. Both are read
// once, by a worker, and then looked up in memory. Who asks before the worker is done waits for it.
#pragma once

#include <unordered_map>

#include "game/framework/singleton.h"
#include "game/resources/crypted_value.h"
#include "game/resources/resource_manager_logic_base.h"

namespace Live {
struct LIVE_ServerAssetData : VX::ServerAssetData {
  int first = 0;  // 1 and 2 are part of the first download, 2 of the tutorial's; others come when they are needed
  int size = 0;   // bytes
  FIELDS_OF(LIVE_ServerAssetData, VX::ServerAssetData, Plain(first), size)
};

// Comes from the server as a whole. It is only read here.
class ServerFileManager final : public VX::SingletonBehaviour<ServerFileManager> {
 public:
  const LIVE_ServerAssetData* GetData(const std::string& assetKey) const;  // none: there is no such file
  bool ExistData(const std::string& assetKey) const { return GetData(assetKey); }
  const std::vector<LIVE_ServerAssetData>& GetAllDataList() const;
  std::vector<LIVE_ServerAssetData> GetFirstDataList() const;
  std::vector<LIVE_ServerAssetData> GetTutorialDataList() const;

  static std::string DbFilePath();
  // Takes the place of the present list when it is whole. False: it is not, and nothing has changed.
  bool Replace(const std::string& downloadedFile);
  // Fetches the server's list when it is another one than the device has, as its hash tells. False: it cannot be had.
  Task BringUpToDate(std::string hash, std::function<void(bool isUpToDate)> done);

 protected:
  void OnInitialize() override;

 private:
  struct List;
  bool Take(std::shared_ptr<List> fresh);
  std::shared_ptr<List> list_;
};

class LocalFileManager final : public VX::SingletonBehaviour<LocalFileManager> {
 public:
  const VX::LocalAssetData* GetData(const std::string& assetKey) const;
  bool UpdateOrInsertData(const VX::LocalAssetData& data);
  bool RemoveData(const std::string& assetKey);

  static std::string DbFilePath();
  static std::string FilePathBase();  // where the downloaded files lie
  static std::string GetFilePath(const std::string& assetKey);

 protected:
  void OnInitialize() override;
  void OnFinalize() override { database_ = nullptr; }  // at once: the next one opens the same file

 private:
  CryptDatabase& Store();  // opened by the first write

  struct List;
  std::shared_ptr<List> list_;
  std::shared_ptr<CryptDatabase> database_;
};

namespace FlagSaveCategoryConst {
inline constexpr const char* ReleasedCostume = "released_costume";
inline constexpr const char* ReleasedMember = "released_member";
inline constexpr const char* ReleasedMainStory = "released_mainstory";
inline constexpr const char* ReleasedCharacterStory = "released_characterstory";
inline constexpr const char* ReleasedEventStory = "released_eventstory";
inline constexpr const char* BrowsedGachaInfoView = "browsed_gachainfoview";
}  // namespace FlagSaveCategoryConst
}  // namespace Live
