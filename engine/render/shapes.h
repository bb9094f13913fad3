// Triangles of canvases on the graphics processor.
//
// Colors stand in a corner's four bytes as red, green, blue, alpha (kWhite is 0xffffffff), not multiplied by alpha.
// Of text, `field.x` says over how many texels the distance field goes from 0 to 1, which is twice its spread; the
// outline of a sign lies at 0.5, its inside above. How large a texel is on the screen the shader finds out itself, so
// corners may be moved, scaled and turned. `field.y` is how far the edge color reaches outwards, in the same 0 to 1.
//
// A material of a widget's own reads the same corners: _position, _uv, _color, _uv1 (the edge color), _uv2.xy (field),
// and the widget's picture as _MainTex.
#pragma once

#include "engine/canvas.h"

namespace engine {
class ShapeBuffer {
 public:
  ShapeBuffer() = default;
  ShapeBuffer(const ShapeBuffer&) = delete;
  ~ShapeBuffer();
  // One upload. What was drawn before keeps its old corners.
  void Write(std::span<const Shape::Corner> corners, std::span<const uint32_t> indices);

 private:
  friend void DrawShapes(const ShapeBuffer&, const struct ShapeRun&);
  struct ShapesOnGpu* onGpu_ = nullptr;
};

struct ShapeRun {
  size_t begin = 0, end = 0;   // of its indices
  Texture* texture = nullptr;  // none: plain color
  bool isText = false;
  Material* material = nullptr;  // none: the usual one
  const mat4* toWorld = nullptr;
  const Rect* inside = nullptr;  // pixels from the bottom left, outside of which nothing is drawn
  bool hasDepth = false;         // what stands before it in the world hides it
};
// For DrawCanvases (core.h), which is called with the camera's values and target in place. On top of the screen the
// world is the screen: pixels from its bottom left corner.
void DrawShapes(const ShapeBuffer& buffer, const ShapeRun& run);
}  // namespace engine
