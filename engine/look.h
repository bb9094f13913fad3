// The named colors in content/look/game.look.json.
#pragma once

#include <string_view>

#include "engine/maths.h"

namespace engine {
Color FindColor(std::string_view name);  // logs an error and returns white if it does not exist

// A color that is looked up once: inline constinit const NamedColor ink("ink"). Main thread only.
class NamedColor {
 public:
  constexpr explicit NamedColor(const char* name) : name_(name) {}
  operator const Color&() const {
    if (!isKnown_) color_ = FindColor(name_), isKnown_ = true;
    return color_;
  }

 private:
  const char* name_;
  mutable Color color_{1};
  mutable bool isKnown_ = false;
};
}  // namespace engine
