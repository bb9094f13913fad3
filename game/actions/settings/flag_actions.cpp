// Flags that the device keeps: what the player has seen or done. A flag has a category and one to three keys.
#include "engine/machine.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
using Keys = std::vector<AnyValue>;

static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }
static VX::CellText KeyOf(const Value& value) {
  const Type* type = value.GetType();
  if (type && type->kind == Type::Text) return value.As<std::string>();
  if (type && type->kind == Type::Bool) return value.As<bool>();
  return value.As<int64_t>();
}
static VX::LocalFlagSaveBase::Keys KeysOf(const Keys& keys) {
  VX::LocalFlagSaveBase::Keys all;
  for (const AnyValue& key : keys) all.push_back(KeyOf(*key));
  return all;
}

ACTION(LIVE_FlagOn, const std::string& category, const Keys& keys) { Flags().FlagOn(category, KeysOf(keys)); }
ACTION(LIVE_FlagOff, const std::string& category, const Keys& keys) { Flags().FlagOff(category, KeysOf(keys)); }
ACTION(LIVE_FlagToggle, const std::string& category, const Keys& keys) { Flags().FlagToggle(category, KeysOf(keys)); }
ACTION(LIVE_FlagChange, const std::string& category, const Keys& keys, bool flag) {
  Flags().FlagChange(flag, category, KeysOf(keys));
}
// Fewer keys match every flag that begins with them.
ACTION(LIVE_IsFlag, const std::string& category, const Keys& keys, bool& result) {
  result = Flags().IsFlag(category, KeysOf(keys));
}
// Removes all flags that begin with these keys; without keys the whole category.
ACTION(LIVE_ClearFlags, const std::string& category, const Keys& keys) { Flags().ClearFlags(category, KeysOf(keys)); }
}  // namespace Live
