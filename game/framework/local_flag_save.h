// Flags that are kept on the device: what the player has seen, released or done. A flag has a category and one to three
// keys.
//
//   flags.FlagOn("released_costume", {characterId, costumeId});
//   if (flags.IsFlag("released_costume", {characterId})) ...      // any costume of this character
//
// Flags that come from one server answer are written inside one AllOrNothing of the database.
#pragma once

#include <set>

#include "game/framework/sqlite_database.h"

namespace VX {
class LocalFlagSaveBase {
 public:
  using Keys = std::vector<CellText>;
  virtual ~LocalFlagSaveBase() = default;

  // Fewer keys match every flag that begins with them, both in a search and when flags are cleared.
  bool IsFlag(std::string_view category, const Keys& keys);
  void FlagOn(std::string_view category, const Keys& keys);
  void FlagOff(std::string_view category, const Keys& keys);
  void FlagToggle(std::string_view category, const Keys& keys);
  void FlagChange(bool isOn, std::string_view category, const Keys& keys);
  void ClearFlags(std::string_view category, const Keys& keys = {});  // without keys: the whole category

 protected:
  virtual VX_SQLiteDatabaseImple& SQLiteDatabase() = 0;  // the database that stores the flags

 private:
  std::set<std::string>& Flags();
  bool Has(const std::string& beginning);
  void Clear(std::string_view category, const Keys& keys);

  std::set<std::string> flags_;  // a copy of the file's contents
  int stamp_ = 0;
};
}  // namespace VX
