// Memory for the pixels of textures and targets, which another thread prepares.
//
// A driver in software clears it, and this takes half a frame where the system first has to find memory. So whoever
// needs much of it announces that some frames before.
#pragma once

#include <cstddef>

#include "engine/render/gl.h"

namespace engine {
struct Storage {
  GLenum format = GL_RGBA8;
  int width = 0, height = 0;
  int levels = 1;   // 0: a renderbuffer
  int samples = 0;  // of a renderbuffer
  bool operator==(const Storage&) const = default;

  // False: so many are not ready yet, and the caller asks again in a later frame. Always true if Take is fast.
  bool IsReady(size_t count = 1) const;
  GLuint Take() const;       // its OpenGL name. If none is ready, this makes it.
  static void FreeUnused();  // in each frame: those for which nobody asks any more
};
}  // namespace engine
