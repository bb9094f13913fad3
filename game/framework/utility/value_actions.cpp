// Actions for the values of toggles, bit flags, touches and the clipboard.
#include "engine/machine.h"
#include "game/framework/device/device_utility.h"
#include "game/framework/utility/value_container.h"

namespace VX {
// ---- toggles with a value

ACTION(LIVE_ValueContainerActions_SetValue, OwnerObject ValueContainer, AnyValue Value) {
  if (!Value.IsNone()) ValueContainer.Get<VX::ValueContainer>()->SetValue(*Value);
}
ACTION(LIVE_ValueContainerActions_GetValue, OwnerObject ValueContainer, AnyValue Value) {
  Value = ValueContainer.Get<VX::ValueContainer>()->Value();
}
ACTION(LIVE_ValueContainerActions_EqualAndActive, OwnerObject ValueContainer, AnyValue Value) {
  if (!Value.IsNone()) ValueContainer.Get<VX::ValueContainer>()->EqualAndActive(*Value);
}
ACTION(LIVE_ValueContainerActions_ContainsAndActive, OwnerObject ValueContainer,
       const std::optional<Value::List>& Values) {
  if (Values) ValueContainer.Get<VX::ValueContainer>()->ContainsAndActive(*Values);
}

// The containers on an object and below it whose toggles are on.
static std::vector<Ref<ValueContainer>> Chosen(const OwnerObject& object) {
  std::vector<Ref<ValueContainer>> all = (*object)->GetAllBelow<ValueContainer>(Search::All);
  std::erase_if(all, [](const auto& container) { return !container->IsValueAvailable(); });
  return all;
}
ACTION(LIVE_ValueContainerActions_SearchAndGetValue, OwnerObject TargetSearchObject, AnyValue Value) {
  const auto chosen = Chosen(TargetSearchObject);
  if (!chosen.empty()) Value = chosen.front()->Value();
}
ACTION(LIVE_ValueContainerActions_SearchAndGetValues, OwnerObject TargetSearchObject, bool useIntValue,
       std::vector<int>& intValues, bool useStringValue, std::vector<std::string>& stringValues) {
  if (useIntValue) intValues.clear();
  if (useStringValue) stringValues.clear();
  for (const Ref<ValueContainer>& container : Chosen(TargetSearchObject)) {
    if (useIntValue) intValues.push_back(container->Value().As<int>());
    if (useStringValue) stringValues.push_back(container->Value().As<std::string>());
  }
}
ACTION(LIVE_ValueContainerActions_SearchAndContainsAndActive, OwnerObject TargetSearchObject,
       const std::optional<Value::List>& Values) {
  if (!Values) return;
  for (const auto& container : (*TargetSearchObject)->GetAllBelow<ValueContainer>(Search::All))
    container->ContainsAndActive(*Values);
}
ACTION(LIVE_ValueContainerActions_SearchAndEqualAndActive, OwnerObject TargetSearchObject, bool useIntValue,
       int intValue, bool useStringValue, const std::string& stringValue) {
  for (const auto& container : (*TargetSearchObject)->GetAllBelow<ValueContainer>(Search::All)) {
    if (useIntValue) container->EqualAndActive(intValue);
    if (useStringValue) container->EqualAndActive(stringValue);
  }
}

// ---- bit flags

ACTION(VX_Enum_ConvertToInt, AnyValue _enumVariable, int& _result) { _result = (*_enumVariable).As<int>(); }
// Tells for each set of flags whether the value has at least one of them.
ACTION(VX_Enum_GetBitFlags, AnyValue _enumVariable, const std::vector<AnyValue>& _compareTo,
       const std::vector<Out<bool>>& _var) {
  for (size_t i = 0; i < std::min(_compareTo.size(), _var.size()); ++i)
    _var[i] = (*_enumVariable).As<int>() & (*_compareTo[i]).As<int>();
}
enum class CheckType { AND, OR, NONE_AND, NONE_OR };
NAMES(CheckType, AND, OR, NONE_AND, NONE_OR)
// A set is contained if the value has all of its flags. AND: all sets are. OR: at least one is. NONE_AND: none is.
// NONE_OR: at least one is, but not all.
ACTION(VX_Enum_ContainBitFlag, AnyValue _enumVariable, const std::vector<AnyValue>& _compareTo, CheckType _checkType,
       bool& _result) {
  const int value = (*_enumVariable).As<int>();
  bool hasAll = true, hasOne = false;
  for (const AnyValue& set : _compareTo) {
    const int bits = (*set).As<int>();
    hasAll &= (value & bits) == bits;
    hasOne |= (value & bits) == bits;
  }
  const bool results[] = {hasAll, hasOne, !hasOne, !hasAll && hasOne};
  _result = size_t(_checkType) < std::size(results) && results[size_t(_checkType)];
}

// ---- touches and the clipboard

using namespace Common::InputUtility;
ACTION(VX_InputUtility_GetTouchPosition, vec3& _touchPos, float& _X, float& _Y, float& _Z) {
  _touchPos = GetTouchPosition();
  _X = _touchPos.x;
  _Y = _touchPos.y;
  _Z = _touchPos.z;
}
ACTION(VX_Clipboard_Copy, const std::string& _text) { ClipboardPlugin::SetClipboardText(_text); }
ACTION(VX_Clipboard_Paste, std::string& _text) { _text = ClipboardPlugin::GetClipboardText(); }

// ---- others

ACTION(VX_IntRemainder, int& intVariable, int remainder) {
  if (remainder >= 2) intVariable %= remainder;
}
ACTION(VX_Utility_GetBoolResultEquals, AnyValue _value1, AnyValue _value2, bool& _result) {
  _result = *_value1 == *_value2;
}
ACTION(LIVE_SceneObject_GetActive, OwnerObject _object, bool& _value) { _value = (*_object)->IsActive(); }
ACTION(LIVE_SceneObject_SetActive, OwnerObject _object, bool _value) { (*_object)->SetActive(_value); }
}  // namespace VX
