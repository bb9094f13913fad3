// How components take part in the places of objects.
#pragma once

#include "engine/maths.h"

namespace engine {
// A component that says how large its object is, or where the children lie. It is asked whenever a place is read, so it
// never asks for places itself.
struct Arranger {
  virtual vec2 Fit(const vec2& size) const { return size; }  // `size`: what its own place would give the object
  virtual bool Arrange(const vec2& /*size*/) const { return false; }  // true: Core::Lay was called for each child
  Arranger* next = nullptr;                                           // on the same object

 protected:
  ~Arranger() = default;
};
}  // namespace engine
