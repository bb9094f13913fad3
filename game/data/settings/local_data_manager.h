// The data that the game saves on the device: the player's account and settings.
//
//   const auto local = LocalDataManager::Instance();
//   local->localData.settingData.Set(&SettingData::language, language);
//   local->Save();
#pragma once

#include "game/data/settings/local_data.h"
#include "game/framework/local_flag_save.h"

namespace Live {
class LocalDataManager final : public VX::SingletonBehaviour<LocalDataManager> {
 public:
  LocalData localData;
  // Writes the records whose save flag is set. False when the disk is full or fails: the values hold until the program
  // ends, NotSaved is raised to inform the player, and the next Save tries again.
  bool Save() { return SaveWith({}); }
  static inline Event<> NotSaved;
  Event<> onSavedEvent;  // after every successful Save, even if no record has changed
  // Resets all records and flags of the device, as for a new player. A copy of the old file stays beside the new one
  // until the next call. False when the disk is full or fails; nothing is changed then.
  bool DeleteSave();

  // Deletes the files, while the records stay in memory. Save writes nothing and returns false until the game has begun
  // anew from its title and calls NoticeRebootAfterCacheClear, which writes all records again. Flags are lost.
  void CacheClear();
  void NoticeRebootAfterCacheClear();
  // The same for good: nothing is written until the program starts again.
  void ForceDeletePhysicalSave();
  bool IsForceRemovedFile() const { return isForceRemovedFile_; }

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
  bool isForceRemovedFile_ = false, isCacheCleared_ = false;
};
}  // namespace Live
