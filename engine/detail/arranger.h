// The interface of components that determine sizes and positions: canvases and layouts.
#pragma once

#include "engine/maths.h"

namespace engine {
// The methods are called while positions are being calculated, so they must not ask for positions of objects.
struct Arranger {
  // The size of the object; `size` is the one that follows from its anchors.
  virtual vec2 Fit(const vec2& size) const { return size; }
  // Places the children by calling Core::Lay for each. False: they are placed by their anchors.
  virtual bool Arrange(const vec2& /*size*/) const { return false; }
  Arranger* next = nullptr;  // the next one on the same object

 protected:
  ~Arranger() = default;
};
}  // namespace engine
