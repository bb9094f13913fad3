// Counts the number of its Text up or down to a new value.
#pragma once

#include "engine/object.h"
#include "engine/tween.h"

namespace Ui {
using namespace engine;

class Counter : public Component {
  FIELDS_OF(Counter, Component, value_, format)

 public:
  std::string format = "{0:N0}";
  int Value() const { return value_; }
  void SetValue(int value, float seconds = 0.6f);
  void Start() override;

 private:
  void Show(float number);
  int value_ = 0;
  float shown_ = 0;
  Tween count_;
};
}  // namespace Ui
