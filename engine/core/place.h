// The cached positions of objects. Only for the engine's own files.
#pragma once

#include "engine/core/core.h"
#include "engine/detail/arranger.h"
#include "engine/rotation.h"

namespace engine {
// The matrix of an object, and the values from which it was calculated. The public members of an object can change at
// any time, so they are compared with these values whenever the matrix is needed.
struct GameObject::Placed {
  vec3 position{0}, scale{0};
  quat rotation{0, 0, 0, 0};
  vec2 size{0};  // of the rectangle
  uint32_t parentStamp = 0;
  uint32_t stamp = 0;  // unique for each change of any object
  bool isLaid = false;
  Rect laid;  // set by the parent's layout: its rectangle, relative to the lower left corner of the parent's
  uint64_t cachedIn = 0;  // the number of the last CachedPlaces for which this was compared
  mat4 toWorld{1};
};

// While one exists, no object may move. So each is compared with its matrix only once, however many bones hang below
// it.
class CachedPlaces {
 public:
  CachedPlaces();
  explicit CachedPlaces(uint64_t number);  // also knows what others with this number have compared; 0: takes a new one
  ~CachedPlaces();
  CachedPlaces(const CachedPlaces&) = delete;
  static uint64_t NewNumber();

 private:
  uint64_t outer_;
};
}  // namespace engine
