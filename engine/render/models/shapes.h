// Draws the triangles of canvases.
//
// Colors are stored as the bytes red, green, blue, alpha, without premultiplied alpha. For text, `field.x` is the
// number of texels over which the distance field goes from 0 to 1, twice its spread. The glyph's outline is at 0.5, and
// its inside has higher values. The shader calculates the size of a texel on the screen, so text can be moved, scaled
// and rotated. `field.y` is the width of the drawn outline on the same scale from 0 to 1.
//
// The shader of a widget's own material gets _position, _uv, _color, _uv1 (the outline color), _uv2.xy (field), and the
// widget's picture as _MainTex.
#pragma once

#include "engine/canvas.h"
#include "engine/render/draw.h"

namespace engine {
class ShapeBuffer {
 public:
  ShapeBuffer() = default;
  ShapeBuffer(const ShapeBuffer&) = delete;
  ~ShapeBuffer();
  // To be cleared and filled for each Write, which uploads what has changed and leaves older lists here. Earlier draw
  // calls of this frame still use the old data.
  std::vector<Shape::Corner> corners;
  std::vector<uint32_t> indices;
  void Write();

 private:
  friend void DrawShapes(const ShapeBuffer&, const struct ShapeRun&);
  struct ShapesOnGpu* onGpu_ = nullptr;
};

// What a ShapeBuffer has sent last, for those who draw only what moves.
struct ShapesOnGpu {
  static const ShapesOnGpu* Find(GLuint name);                   // null: this vertex array is none of a ShapeBuffer
  bool HasChanged() const { return frame == Drawing::Frame(); }  // since the last picture

  GLuint name = 0, buffers[2] = {};
  std::vector<Shape::Corner> corners;
  std::vector<uint32_t> indices;
  int64_t frame = -1;                 // the last one with a change
  std::vector<Shape::Corner> before;  // the corners in the picture before; empty if all has changed
};

struct ShapeRun {
  size_t begin = 0, end = 0;   // a range of indices
  Texture* texture = nullptr;  // null: a plain color
  bool isText = false;
  Material* material = nullptr;  // null: the standard one
  const mat4* toWorld = nullptr;
  const Rect* inside = nullptr;  // the scissor rectangle, in pixels from the lower left
  bool hasDepth = false;         // uses the depth test, for canvases in the world
};
// DrawCanvases calls this after the camera and the target have been set. For canvases on top of the screen, world space
// is in pixels from the lower left.
void DrawShapes(const ShapeBuffer& buffer, const ShapeRun& run);
}  // namespace engine
