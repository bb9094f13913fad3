// Values of toggles, bit flags, touches and the clipboard.
#include "engine/machine.h"
#include "engine/renderer.h"
#include "game/actions/framework/device_utility.h"
#include "game/framework/utility/reflection_utility.h"
#include "game/framework/utility/string_utility.h"
#include "game/framework/utility/value_container.h"

namespace VX {
// ---- toggles with a value

ACTION(LIVE_ValueContainerActions_SetValue, OwnerObject ValueContainer, AnyValue Value) {
  if (!Value.IsNone()) ValueContainer.Get<VX::ValueContainer>()->SetValue(*Value);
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
// A number is also given as text, and the other way round.
ACTION(LIVE_ValueContainerActions_SearchAndGetValues, OwnerObject TargetSearchObject, bool useIntValue,
       std::vector<int>& intValues, bool useStringValue, std::vector<std::string>& stringValues) {
  if (useIntValue) intValues.clear();
  if (useStringValue) stringValues.clear();
  for (const Ref<ValueContainer>& container : Chosen(TargetSearchObject)) {
    const engine::Value& value = container->Value();
    const std::string text = Common::ReflectionUtility::ToString(value);
    if (useIntValue) intValues.push_back(HXBase::Utility::StringUtility::ParseInt(text).value_or(value.As<int>()));
    if (useStringValue) stringValues.push_back(text);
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
// Sets or removes each set of flags.
ACTION(VX_Enum_SetBitFlags, AnyValue _enumVariable, const std::vector<AnyValue>& _compareTo,
       const std::vector<In<bool>>& _var) {
  int value = (*_enumVariable).As<int>();
  for (size_t i = 0; i < std::min(_compareTo.size(), _var.size()); ++i) {
    const int bits = (*_compareTo[i]).As<int>();
    value = *_var[i] ? value | bits : value & ~bits;
  }
  _enumVariable = value;
}
ACTION(VX_Enum_AllClearBitFlags, AnyValue _enumVariable) { _enumVariable = 0; }
enum class CheckType { AND, OR, NONE_AND, NONE_OR };
NAMES(CheckType, AND, OR, NONE_AND, NONE_OR)
// Tells whether the value contains sets of flags. A set is contained if the value has all of its flags. AND: all sets
// are. OR: at least one is. NONE_AND: none is. NONE_OR: at least one is, but not all.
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
enum class TouchInfo { Began, Moved, Stationary, Ended, Canceled, None = 99 };
NAMES(TouchInfo, Began, Moved, Stationary, Ended, Canceled, None)

// Tells what the first finger does.
REPEATED_ACTION(VX_InputUtility_GetTouch, TouchInfo& _touchInfo) { _touchInfo = TouchInfo(GetTouch()); }
static void Give(const vec3& place, vec3& whole, float& x, float& y, float& z) {
  whole = place;
  x = place.x;
  y = place.y;
  z = place.z;
}
// Tells where the first finger is, in pixels from the bottom left.
REPEATED_ACTION(VX_InputUtility_GetTouchPosition, vec3& _touchPos, float& _X, float& _Y, float& _Z) {
  Give(GetTouchPosition(), _touchPos, _X, _Y, _Z);
}
REPEATED_ACTION(VX_InputUtility_GetTouchWorldPosition, OwnerObject _camera, vec3& _touchPos, float& _X, float& _Y,
                float& _Z) {
  Give(GetTouchWorldPosition(_camera.Get<Camera>()), _touchPos, _X, _Y, _Z);
}
ACTION(VX_Clipboard_Copy, const std::string& _text) { ClipboardPlugin::SetClipboardText(_text); }
ACTION(VX_Clipboard_Paste, std::string& _text) { _text = ClipboardPlugin::GetClipboardText(); }

// ---- others

// Does nothing for a divisor below 2.
REPEATED_ACTION(VX_IntRemainder, int& intVariable, int remainder) {
  if (remainder >= 2) intVariable %= remainder;
}
ACTION(LIVE_SceneObject_GetActive, OwnerObject _object, bool& _value) { _value = (*_object)->IsActive(); }
// Draws particles with another shader. They keep their picture.
ACTION(LIVE_ParticleRenderer_Refresh, OwnerObject _particle, const std::string& _name) {
  const Ref<Particles> particles = _particle.Get<Particles>();
  if (!particles) return;
  Material& material = particles->OwnMaterial();
  const Own<Material> fresh = Material::Make(_name);
  fresh->Set("_MainTex", material.GetTexture("_MainTex"));
  material.TakeOver(*fresh);
}
}  // namespace VX
