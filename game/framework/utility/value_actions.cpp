// Values of toggles and of variables.
#include "engine/machine.h"
#include "game/framework/utility/value_container.h"

namespace VX {
ACTION(LIVE_ValueContainerActions_GetValue, OwnerObject ValueContainer, AnyValue Value) {
  Value = ValueContainer.Get<VX::ValueContainer>()->Value();
}
// Chooses a value: the result is the one of `var` at the place at which `compareTo` has the value.
ACTION(VX_Enum_SetVar, AnyValue _enumVariable, const std::vector<AnyValue>& _compareTo,
       const std::vector<AnyValue>& _var, AnyVariable _result) {
  for (size_t i = 0; i < std::min(_compareTo.size(), _var.size()); ++i) {
    const Value result = *_var[i];
    if ((*_compareTo[i]).As<int>() != (*_enumVariable).As<int>()) continue;
    if ((*_result).IsNone() || (*_result).SameType(result)) return void(_result = result);
  }
}
// Tells whether two values are equal, or both missing. An enumeration equals the name of its value.
ACTION(VX_Utility_GetBoolResultEquals, AnyValue _value1, AnyValue _value2, bool& _result) {
  const Value value = *_value1, other = *_value2;
  alignas(8) char number[8] = {};
  const bool isNumber = !value.IsNone() && value.GetType()->size <= sizeof number;
  _result = value == other ||
            (isNumber && other.ConvertTo(number, *value.GetType()) && value == Value::Of(number, *value.GetType()));
}
ACTION(LIVE_SceneObject_SetActive, OwnerObject _object, bool _value) { (*_object)->SetActive(_value); }
}  // namespace VX
