// The cached positions of objects. Only for the engine's own files.
#pragma once

#include "engine/cached_places.h"
#include "engine/core/core.h"
#include "engine/detail/arranger.h"
#include "engine/rotation.h"

namespace engine {
// The matrix of an object, and the values from which it was calculated. The public members of an object can change at
// any time, so they are compared with these values whenever the matrix is needed.
// Each frame asks for nearly all of them: first the line of memory that tells whether the matrix still holds, then the
// matrix, which has a line of its own.
struct alignas(64) GameObject::Placed {
  uint64_t cachedIn = 0;  // the number of the last CachedPlaces for which this was compared
  vec3 position{0}, scale{0};
  quat rotation{0, 0, 0, 0};
  vec2 size{0};  // of the rectangle
  uint32_t parentStamp = 0;
  uint32_t stamp = 0;  // unique for each change of any object

  mat4 toWorld{1};

  quat turned{1, 0, 0, 0};
  uint64_t turnedIn = 0;  // the number of the last CachedPlaces for which `turned`, the rotation in the world, was made
  vec3 angles{0};         // those that were set last
  bool isLaid = false;
  Rect laid;  // set by the parent's layout: its rectangle, relative to the lower left corner of the parent's
};
}  // namespace engine
