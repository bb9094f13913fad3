#include "engine/render/gl.h"

#include <string_view>

#include "engine/developer.h"
#include "engine/platform/screen.h"

namespace engine {
Gl gl;

Gl LoadGl() {
  Gl loaded;
#define F(name) loaded.name = reinterpret_cast<decltype(loaded.name)>(Screen::GlFunction("gl" #name));
  GL_FUNCTIONS(F)
#undef F
  return loaded;
}
bool GlIsThere() {
  if (gl.Clear) return true;
  if (!Screen::IsOpen()) return false;
  gl = LoadGl();
  gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
  gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
  return true;
}

bool GlHas(const char* extension) {
  if (!GlIsThere()) return false;
  GLint count = 0;
  gl.GetIntegerv(GL_NUM_EXTENSIONS, &count);
  for (GLuint i = 0; i < GLuint(count); ++i) {
    const auto* name = reinterpret_cast<const char*>(gl.GetStringi(GL_EXTENSIONS, i));
    if (name && std::string_view(name) == extension) return true;
  }
  return false;
}
}  // namespace engine
