#include <malloc.h>

#include "engine/assets/shelf.h"
#include "engine/core/records/json_text.h"
#include "engine/render/textures/texture.h"
#include "engine/text/glyphs.h"

namespace engine {
void TrimHeap() { malloc_trim(0); }

Task ReturnFreeMemory() {
  Shelf::LeaveUnseenPictures(0);
  TextureOnGpu::FreeOld(0);
  PlaceOnPage::LeaveSparsePages();
  Glyphs::LeaveUnseen();
  PlaceOnPage::lastLoading = 0;                      // no picture is expected that would need an empty page
  for (int i = 0; i < 3; ++i) co_await NextFrame();  // a texture takes memory until the frames that show it are drawn
  if (GlIsThere()) gl.ReleaseShaderCompiler();       // it comes back with the next new shader
  ForgetLargeParsers();
  TrimHeap();
}
}  // namespace engine
