// Settings and small records that stay on the device, in a file with a mirror. A record that is damaged in the one is
// taken from the other; of one that is damaged in both, each member that can be read stays.
//
//   struct SettingData : LocalSaveData {
//     float bgmVolume = 1;
//     FIELDS_OF(SettingData, LocalSaveData, bgmVolume)
//   };
//   struct LocalData {
//     SettingData settingData;
//     FIELDS(LocalData, Key("settingData", settingData))
//   };
//
//   LocalSaveManager::Instance().Load(data);
//   data.settingData.bgmVolume = 0.5f;
//   data.settingData.isSaveFlag = true;
//   LocalSaveManager::Instance().Save(data);
#pragma once

#include "game/framework/sqlite_database.h"

namespace VX {
struct LocalSaveData {
  bool isSaveFlag = false;  // to be written by the next Save
  bool isLoaded = false;
  FIELDS(LocalSaveData, Unstored(isSaveFlag), Unstored(isLoaded))
};

// The rows of the two tables.
struct LocalSaveTableData {
  std::string key, value;  // JSON
  FIELDS(LocalSaveTableData, key, value)
};
struct LocalSaveFlagData {
  std::string category, key1, key2, key3;
  FIELDS(LocalSaveFlagData, category, key1, key2, key3)
};

class LocalSaveStore : public VX_SQLiteDatabaseImple {
 public:
  static constexpr const char* RESOURCE_FILE_NAME = "lsd";
  static constexpr const char* RESOURCE_FILE_SLAVE_NAME = "lsd2";

  // Fills the members that bear a key, and theirs. One that was never saved is saved as it is.
  template <class Container> void Load(Container& container) {
    const Container fresh{};
    Load(TableOf<Container>(), &container, &fresh);
  }
  // Writes those whose save flag is up, all together, and lowers it. One that was never loaded is an error: it would
  // overwrite what is there with defaults.
  template <class Container> void Save(Container& container) { Save(TableOf<Container>(), &container); }

  std::string DbFilePath() const override { return Files::Saved(RESOURCE_FILE_NAME); }
  std::string SlaveDbFilePath() const override { return Files::Saved(RESOURCE_FILE_SLAVE_NAME); }

 protected:
  bool UseSlave() const final { return true; }
  std::vector<const Table*> Tables() const override;

 private:
  void Load(const Table& table, void* container, const void* fresh);
  void Save(const Table& table, void* container);
  void LoadMembers(const Table& table, void* container, const void* fresh);
  // As it is in the file; empty: it is not there, or cannot be read.
  std::string FetchText(const std::string& key);
  std::string FetchMirroredText(const std::string& key);
  void SaveByKey(const std::string& key, std::string value);

  int stamp_ = 0;  // of the records, when they were last read or written here
};

// A game derives its own, which can have another folder and a cipher.
template <class T> class LocalSaveManagerBase : public VX_SQLiteDatabase<T, LocalSaveStore> {};

class LocalSaveManager : public LocalSaveManagerBase<LocalSaveManager> {};
}  // namespace VX
