// The two lists of downloaded files: what the resource server offers, and what the device has of it.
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
  const LIVE_ServerAssetData* GetData(const std::string& assetKey);  // none: there is no such file
  bool ExistData(const std::string& assetKey) { return GetData(assetKey); }
  std::vector<LIVE_ServerAssetData> GetAllDataList();
  std::vector<LIVE_ServerAssetData> GetFirstDataList();
  std::vector<LIVE_ServerAssetData> GetTutorialDataList();

  static std::string DbFilePath();
  // Takes the place of the present list when it is whole. False: it is not, and nothing has changed.
  bool Replace(const std::string& downloadedFile);
};

class LocalFileManager final : public VX::SingletonBehaviour<LocalFileManager> {
 public:
  const VX::LocalAssetData* GetData(const std::string& assetKey);
  bool UpdateOrInsertData(const VX::LocalAssetData& data);
  bool RemoveData(const std::string& assetKey);
  void AllDataCache();  // reads the whole list at once, for who compares thousands

  static std::string FilePathBase();  // where the downloaded files lie
  static std::string GetFilePath(const std::string& assetKey);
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
