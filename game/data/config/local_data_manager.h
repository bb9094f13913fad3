// What the game remembers on the device: the player's settings.
//
//   const auto local = LocalDataManager::Instance();
//   local->localData.settingData.language = language;
//   local->localData.settingData.isSaveFlag = true;
//   local->Save();
#pragma once

#include "game/data/config/region_const.h"
#include "game/framework/local_save_manager.h"

namespace Live {
struct SettingData : VX::LocalSaveData {
  GameConst::Language language = RegionConst::DefaultLanguage();
  FIELDS_OF(SettingData, VX::LocalSaveData, language)
};
struct LocalData {
  SettingData settingData;
  FIELDS(LocalData, Key("settingData", settingData))
};

class LocalDataManager final : public VX::SingletonBehaviour<LocalDataManager> {
 public:
  LocalData localData;
  void Save();  // what has its save flag up

 protected:
  void OnInitialize() override;
};
}  // namespace Live
