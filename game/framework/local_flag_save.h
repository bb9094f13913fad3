// Marks that stay on the device: what was seen, released or done. One is a category and one to three keys.
//
//   flags.FlagOn("released_costume", {characterId, costumeId});
//   if (flags.IsFlag("released_costume", {characterId})) ...      // any costume of hers
//
// Those of one server answer belong into one AllOrNothing of the database.
#pragma once

#include <set>

#include "game/framework/sqlite_database.h"

namespace VX {
class LocalFlagSaveBase {
 public:
  using Keys = std::vector<CellText>;
  virtual ~LocalFlagSaveBase() = default;

  // Fewer keys mean all flags that begin with them: they are found, and cleared, together.
  bool IsFlag(std::string_view category, const Keys& keys);
  void FlagOn(std::string_view category, const Keys& keys);
  void FlagOff(std::string_view category, const Keys& keys);
  void FlagToggle(std::string_view category, const Keys& keys);
  void FlagChange(bool isOn, std::string_view category, const Keys& keys);
  void ClearFlags(std::string_view category, const Keys& keys = {});  // without keys the whole category

 protected:
  virtual VX_SQLiteDatabaseImple& SQLiteDatabase() = 0;  // whose file holds them

 private:
  std::set<std::string>& Flags();
  bool Has(const std::string& beginning);
  void Clear(std::string_view category, const Keys& keys);

  std::set<std::string> flags_;  // as they are in the file
  int stamp_ = 0;
};
}  // namespace VX
