/*
 * Keeps flags as rows of a database table and as a sorted set of joined texts in memory. Searches
 * and changes go through Flags, which reads the table again when its stamp differs from the
 * remembered one. FlagOn and Clear change both places and then take the new stamp, so their own
 * writes cause no reload.
 */
#include "game/framework/local_flag_save.h"

#include "engine/log.h"
#include "game/framework/local_save_manager.h"

namespace VX {
namespace {
using Keys = LocalFlagSaveBase::Keys;
constexpr size_t kMaxKeys = 3;
bool ValidKeys(const Keys& keys) { return !keys.empty() && keys.size() <= kMaxKeys; }

// Joins category and keys like "released_costume|3|7||", with '\0' for '|'. Fewer keys give a prefix of all their
// flags.
std::string Join(std::string_view category, const Keys& keys) {
  std::string text(category);
  text += '\0';
  // The separator after each key stops 1 from matching 10: "c|1|" is not the beginning of "c|10|".
  for (const CellText& key : keys) (text += key.text) += '\0';
  return text;
}
std::string Whole(const LocalSaveFlagData& flag) { return Join(flag.category, {flag.key1, flag.key2, flag.key3}); }
}  // namespace

std::set<std::string>& LocalFlagSaveBase::Flags() {
  VX_SQLiteDatabaseImple& file = SQLiteDatabase();
  if (file.Stamp<LocalSaveFlagData>() == stamp_) return flags_;
  if (!file.ExistTable<LocalSaveFlagData>()) file.CreateTable<LocalSaveFlagData>();
  flags_.clear();
  for (const LocalSaveFlagData& flag : file.FetchAll<LocalSaveFlagData>()) flags_.insert(Whole(flag));
  stamp_ = file.Stamp<LocalSaveFlagData>();
  return flags_;
}
bool LocalFlagSaveBase::Has(const std::string& beginning) {
  // Texts with the same beginning lie side by side in the sorted set, so the first one at or after
  // it decides.
  const auto at = Flags().lower_bound(beginning);
  return at != flags_.end() && at->starts_with(beginning);
}

// The game also runs when the file cannot be opened, as on a full disk. No flag is set then.
bool LocalFlagSaveBase::IsFlag(std::string_view category, const Keys& keys) try {
  return ValidKeys(keys) && Has(Join(category, keys));
} catch (const DatabaseError&) {
  LogException("a flag");
  return false;
}

void LocalFlagSaveBase::FlagOn(std::string_view category, const Keys& keys) {
  if (!ValidKeys(keys)) return;
  std::string flag = Join(category, keys);
  // A longer flag counts too: when {7, 3} is set, IsFlag is already true for {7}, and nothing is
  // written.
  if (Has(flag)) return;
  const auto key = [&](size_t i) { return i < keys.size() ? keys[i].text : std::string(); };
  SQLiteDatabase().Insert(LocalSaveFlagData{std::string(category), key(0), key(1), key(2)});
  // Fills up the missing keys so that the text equals what Whole makes of the row: "c|7|" becomes
  // "c|7|||".
  flag.append(kMaxKeys - keys.size(), '\0');
  flags_.insert(std::move(flag));
  stamp_ = SQLiteDatabase().Stamp<LocalSaveFlagData>();
}

void LocalFlagSaveBase::Clear(std::string_view category, const Keys& keys) {
  const std::string beginning = Join(category, keys);
  if (!Has(beginning)) return;
  static constexpr std::string_view names[kMaxKeys] = {"key1", "key2", "key3"};
  WhereDic where{{"category", category}};
  for (size_t i = 0; i < keys.size(); ++i) where.emplace_back(names[i], keys[i]);
  // The file comes first; if this throws, the set still has its flags. Keys that are not given are
  // absent from the condition and so match any value.
  SQLiteDatabase().Delete<LocalSaveFlagData>(where);
  std::erase_if(flags_, [&](const std::string& flag) { return flag.starts_with(beginning); });
  stamp_ = SQLiteDatabase().Stamp<LocalSaveFlagData>();
}

void LocalFlagSaveBase::FlagOff(std::string_view category, const Keys& keys) {
  // An empty key list does nothing here; only ClearFlags empties a whole category.
  if (ValidKeys(keys)) Clear(category, keys);
}
void LocalFlagSaveBase::FlagToggle(std::string_view category, const Keys& keys) {
  // With fewer keys, this removes all the flags that begin with them, or sets a single flag with
  // just these keys.
  FlagChange(!IsFlag(category, keys), category, keys);
}
void LocalFlagSaveBase::FlagChange(bool isOn, std::string_view category, const Keys& keys) {
  if (isOn) FlagOn(category, keys);
  else FlagOff(category, keys);
}
void LocalFlagSaveBase::ClearFlags(std::string_view category, const Keys& keys) {
  if (!Assert(!category.empty(), "category is null or empty, InValid!")) return;
  if (keys.size() > kMaxKeys) Fail("a flag has three keys at most");
  Clear(category, keys);
}
}  // namespace VX
