// Gives the toggle on its object a value, so that data can find out which of several is on.
#pragma once

#include "engine/object.h"
#include "engine/value.h"
#include "game/framework/words.h"

namespace VX {
class ValueContainer : public Component {
  FIELDS_OF(ValueContainer, Component, value_)

 public:
  const engine::Value& Value() const { return value_; }
  void SetValue(const engine::Value& value);  // stores an enumeration as its number

  bool IsValueAvailable() const;  // whether the toggle is on
  // Switches the toggle on if its value has the same text as this one, or as one of these, and off otherwise.
  void EqualAndActive(const engine::Value& value) { ContainsAndActive({value}); }
  void ContainsAndActive(const std::vector<engine::Value>& values);

 private:
  engine::Value value_;
};
}  // namespace VX
