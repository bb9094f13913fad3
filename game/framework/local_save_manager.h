// Settings and small records that are kept on the device, in a file with a mirror. A record that is damaged in the main
// file is read from the mirror. When both copies are damaged, the members that can still be read are kept.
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
//   LocalSaveManager::Instance()->Load(data);
//   data.settingData.bgmVolume = 0.5f;
//   LocalSaveManager::Instance()->Save(data);
#pragma once

#include "game/framework/sqlite_database.h"

namespace VX {
struct LocalSaveData {
  bool isSaveFlag = false;  // the next Save writes this record even if it has not changed
  bool isLoaded = false;
  FIELDS(LocalSaveData, Unstored(isSaveFlag), Unstored(isLoaded))
};

// The rows of the two tables of the file.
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

  // Reads the members that are marked with a save key, nested ones included. A record that was never saved is saved
  // with its present values.
  template <class Container> void Load(Container& container) {
    const Container fresh{};
    Load(TableOf<Container>(), &container, &fresh);
  }
  // Writes all records that have changed since they were loaded or saved, in one transaction, and clears the save
  // flags. A flag on a record that was never loaded is an error, because defaults would overwrite the saved values.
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
  // The saved JSON of a record; empty when it is missing or cannot be read.
  std::string FetchText(const std::string& key);
  std::string FetchMirroredText(const std::string& key);
  void SaveByKey(const std::string& key, std::string value);

  int stamp_ = 0;                                       // the Stamp of the last Load or Save
  std::unordered_map<std::string, std::string> known_;  // the text of each record then, by its key
};

// The base for a game's own store, which may have another folder and a cipher.
template <class T> class LocalSaveManagerBase : public VX_SQLiteDatabase<T, LocalSaveStore> {};

class LocalSaveManager : public LocalSaveManagerBase<LocalSaveManager> {};
}  // namespace VX
