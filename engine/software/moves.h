// What moves on the screen from one picture to the next, found in the calls that draw them.
#pragma once

#include <GLES3/gl3.h>

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/extent.h"
#include "engine/render/still_picture.h"
#include "engine/widget.h"

namespace engine::Software {
// What canvases have sent last, by the names of their vertex arrays.
struct Sent {
  std::vector<Shape::Corner> corners;
  std::vector<uint32_t> indices;
};
struct Triangle {
  size_t index;  // of its first corner
  Extent<vec3> box;
};
struct Changed {
  std::vector<Triangle> triangles = {};
  size_t first = 0, end = 0;  // of the corners that differ, and others between them
};
using Changes = std::unordered_map<GLuint, Changed>;  // by vertex arrays

// A draw call for a canvas that faces the camera. `x` and `y` tell the pixel of a corner without depth.
struct FlatDraw {
  const Sent* canvas = nullptr;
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

// Reads what canvases send before anything is drawn. False: a whole one has changed.
bool ReadCanvases(HeldCalls::Iterator call, HeldCalls::Iterator end, Changes& changed);
void ForgetCanvases();
// Where the changed triangles are drawn. None: nobody knows, or not on the screen itself.
std::optional<Moves> FindMoves(const HeldCalls& calls, const HeldCalls& last, const Changes& changed, FlatDraws& flat);
}  // namespace engine::Software
