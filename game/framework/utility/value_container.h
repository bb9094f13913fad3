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
  void SetValue(const engine::Value& value);  // of an enumeration its number is kept

  bool IsValueAvailable() const;  // whether the toggle is on
  // The toggle is on when the value reads like this one, or like one of these, and else off.
  void EqualAndActive(const engine::Value& value) { ContainsAndActive({value}); }
  void ContainsAndActive(const std::vector<engine::Value>& values);

 private:
  engine::Value value_;
};
}  // namespace VX
