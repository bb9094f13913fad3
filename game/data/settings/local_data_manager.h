// The data that the game saves on the device: the player's account and settings.
//
//   const auto local = LocalDataManager::Instance();
//   local->localData.settingData.language = language;
//   local->Save();
#pragma once

#include <map>

#include "game/data/settings/local_data.h"
#include "game/framework/local_flag_save.h"

namespace Live {
class LocalDataManager final : public VX::SingletonBehaviour<LocalDataManager> {
 public:
  LocalData localData;
  // Writes the records that have changed. False when the disk is full or fails: the values hold until the program
  // ends, NotSaved is raised to inform the player, and the next Save tries again.
  bool Save() { return SaveWith({}); }
  static inline Event<> NotSaved;
  Event<> onSavedEvent;  // after every successful Save, even if no record has changed
  // Resets all records and flags, as for a new player; only the uuid and the language belong to the device and stay.
  // False when the disk is full or fails; nothing is changed then.
  bool DeleteSave();
  // The servers know the account by the uuid. A device without one gets `fresh`. False while saved data cannot be read
  // or written: an account that is made now would be lost with the end of the program.
  bool HasUuid(const std::string& fresh);

  // Deletes the files, while the records stay in memory. Save writes nothing and returns false until the game has begun
  // anew from its title and calls NoticeRebootAfterCacheClear, which writes all records again. Flags are lost.
  void CacheClear();
  void NoticeRebootAfterCacheClear();
  // The same for good: nothing is written until the program starts again.
  void ForceDeletePhysicalSave();
  bool IsForceRemovedFile() const { return isForceRemovedFile_; }

  // The saved files were damaged beyond repair and begin anew, which the player has not been told yet. His account is
  // safe, because the uuid is kept elsewhere.
  bool isReset = false;

  // Flags for things that the player has seen, released or done. Each one is written at once.
  VX::LocalFlagSaveBase& FlagSaveManager();
  // The same, with the flags that `work` sets, in one transaction.
  bool SaveWith(const std::function<void()>& work);

  // Read access. Returns the defaults until the player's settings are loaded.
  static const SettingData& Settings();

 protected:
  void OnInitialize() override;

 private:
  void Load();
  void LoadSecrets();
  void SaveSecrets(std::map<std::string, std::string>& before);
  bool areSecretsKnown_ = false;  // false: the system does not let the game read them at the moment
  bool isForceRemovedFile_ = false, isCacheCleared_ = false;
};
}  // namespace Live
extern template void VX::SingletonBehaviour<Live::LocalDataManager>::Create();
