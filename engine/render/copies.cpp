#include "engine/platform/screen.h"
#include "engine/render/pipelines.h"
#include "engine/render/still_picture.h"
#include "engine/render/textures/texture.h"

namespace engine::Pipelines {
void PrepareCopy() {
  static int next = Screen::Window() && DrawsInSoftware() ? 0 : 2;
  if (next == 2) return;
  const FramePart part("preparing copies");
  const StillPicture::Reported reported;  // the picture on the screen does not depend on this
  if (next++ == 0) {
    const Own<Texture> small = Texture::Target(4, 4), large = Texture::Target(8, 8);
    const GLuint from = TextureOnGpu::Framebuffer(*small), to = TextureOnGpu::Framebuffer(*large);
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, from);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    gl.BlitFramebuffer(0, 0, 4, 4, 0, 0, 8, 8, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  } else {
    const Own<Texture> smooth = Texture::Target(4, 4, Pixels::Rgba8, 24, 4);
    TextureOnGpu::Framebuffer(*smooth);
    TextureOnGpu::ToRead(*smooth);
  }
  Drawing::ForgetTarget();
}
}  // namespace engine::Pipelines
