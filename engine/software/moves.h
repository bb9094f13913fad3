// What moves on the screen from one picture to the next, found in the calls that draw them.
#pragma once

#include <GLES3/gl3.h>

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/render/models/shapes.h"
#include "engine/render/still_picture.h"

namespace engine::Software {
// A draw call for a canvas that faces the camera. `x` and `y` tell the pixel of a corner without depth.
struct FlatDraw {
  const ShapesOnGpu* canvas = nullptr;
  vec4 x{0}, y{0};
};
using FlatDraws = std::unordered_map<const HeldCall*, FlatDraw>;

// Moments while a picture is drawn: the bytes before a call, and an index of its triangles.
struct Moment {
  size_t call = 0, index = 0;
  auto operator<=>(const Moment&) const = default;
};
struct Move {  // of a triangle
  Rect place;
  Moment moment;
};
struct Moves {
  std::vector<Move> all = {};
  Moment deep = {};  // the last one that asks how deep the picture is
};

// Where the changed triangles of canvases are drawn. None: nobody knows, or not on the screen itself.
std::optional<Moves> FindMoves(const HeldCalls& calls, const HeldCalls& last, FlatDraws& flat);
}  // namespace engine::Software
