/*
 * Keeps a value and switches the toggle on the same object by comparing texts. Enumerations are
 * reduced to their numbers first, so SR = 4 matches 4 and "4".
 */
#include "game/framework/utility/value_container.h"

#include <algorithm>

#include "engine/canvas.h"
#include "game/framework/utility/reflection_utility.h"

namespace VX {
REGISTER(ValueContainer)

static engine::Value WithoutNames(const engine::Value& value) {
  // Only types with names, the enumerations, are converted; a value without a type passes
  // unchanged.
  return value.GetType() && value.GetType()->names ? value.As<int>() : value;
}

void ValueContainer::SetValue(const engine::Value& value) { value_ = WithoutNames(value); }

bool ValueContainer::IsValueAvailable() const {
  const Ref<Toggle> toggle = Object()->Get<Toggle>();
  return toggle && toggle->IsOn();
}
void ValueContainer::ContainsAndActive(const std::vector<engine::Value>& values) {
  using Common::ReflectionUtility::ToString;
  const Ref<Toggle> toggle = Object()->Get<Toggle>();
  if (!toggle) return;
  const std::string own = ToString(WithoutNames(value_));
  // An empty list matches nothing and switches the toggle off.
  toggle->SetOn(std::any_of(values.begin(), values.end(),
                            [&](const engine::Value& value) { return ToString(WithoutNames(value)) == own; }));
}
}  // namespace VX
