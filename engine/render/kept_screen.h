// A copy of the screen's colors. In software, copying a rectangle back takes less time than filling it with one color.
#pragma once

#include <span>

#include "engine/maths.h"
#include "engine/render/gl.h"

namespace engine {
class KeptScreen {
 public:
  void Take(const Gl& driver, const vec2& size);
  void Show(const Gl& driver, std::span<const Rect> places) const;  // in whole pixels
  void Free(const Gl& driver);                                      // until the next Take

 private:
  static void Copy(const Gl& driver, const Rect& place);
  GLuint framebuffer_ = 0, colors_ = 0;
  vec2 size_{0};
};
}  // namespace engine
