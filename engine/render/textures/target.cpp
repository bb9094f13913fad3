// Textures that cameras draw into. Those that nobody needs any more wait some frames for the next one to need them.
#include <algorithm>

#include "engine/core/core.h"
#include "engine/log.h"
#include "engine/render/draw.h"
#include "engine/render/still_picture.h"
#include "engine/render/textures/texture.h"

namespace engine {
namespace {
struct Resting {
  TextureOnGpu* texture;
  int64_t since;
};
}  // namespace
static std::vector<Resting>& RestingTargets() {
  static auto& pool = *new std::vector<Resting>;
  return pool;
}
void TargetOnGpu::GiveBack(TextureOnGpu* texture) { RestingTargets().push_back({texture, Now.frame}); }
void TargetOnGpu::FreeOld(int64_t patience) {
  std::erase_if(RestingTargets(), [=](const Resting& resting) {
    if (Now.frame - resting.since < patience) return false;
    delete resting.texture;
    return true;
  });
}

Own<Texture> Texture::Target(int width, int height, Pixels format, int depthBits, int samples) {
  width = Clamp(width, 1, TextureOnGpu::kMostPixels);
  height = Clamp(height, 1, TextureOnGpu::kMostPixels);
  const auto fits = [&](const Resting& resting) {
    const TextureOnGpu& t = *resting.texture;
    return t.width == width && t.height == height && t.format == format && t.target->depthBits == depthBits &&
           t.target->samples == samples;
  };
  auto* texture = new Texture;
  texture->width_ = width;
  texture->height_ = height;
  if (const auto found = std::ranges::find_if(RestingTargets(), fits); found != RestingTargets().end()) {
    texture->onGpu_ = found->texture;
    RestingTargets().erase(found);
  } else {
    texture->onGpu_ = new TextureOnGpu{.width = width, .height = height, .format = format};
    texture->onGpu_->target.reset(new TargetOnGpu{.depthBits = depthBits, .samples = samples});
  }
  return Own(texture);
}

const PixelKind& TargetOnGpu::KindFor(Pixels format) {
  static const bool hasFloats = GlHas("GL_EXT_color_buffer_float") || GlHas("GL_EXT_color_buffer_half_float");
  const bool isFloat = format == Pixels::R16F || format == Pixels::Rgba16F;
  return KindOf(isFloat && !hasFloats ? Pixels::Rgba8 : format);
}

void TargetOnGpu::Make(const TextureOnGpu& texture) {
  static const GLint most = [] {
    GLint most = 1;
    gl.GetIntegerv(GL_MAX_SAMPLES, &most);
    return most;
  }();
  const GLsizei count = samples > 1 ? std::min(samples, most) : 0;
  const auto make = [&](GLuint& buffer, GLenum format) {
    gl.GenRenderbuffers(1, &buffer);
    gl.BindRenderbuffer(GL_RENDERBUFFER, buffer);
    gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, count, format, texture.width, texture.height);
  };
  if (count) make(color, KindFor(texture.format).internal);
  // The same format as the screen, so that the driver compiles each shader only once.
  if (depthBits) make(depth, depthBits > 16 ? GL_DEPTH24_STENCIL8 : GL_DEPTH_COMPONENT16);
  gl.GenFramebuffers(1, &framebuffer);
  gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  if (color) {
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
  } else {
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.names[0], 0);
  }
  if (depth)
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, depthBits > 16 ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT,
                               GL_RENDERBUFFER, depth);
  if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    LogError("a picture of {0} x {1} pixels, {2}, cannot be drawn into", texture.width, texture.height,
             NameOf(texture.format));
  if (color) {
    gl.GenFramebuffers(1, &resolved);
    gl.BindFramebuffer(GL_FRAMEBUFFER, resolved);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.names[0], 0);
  }
}
void TargetOnGpu::Free() {
  const GLuint framebuffers[] = {framebuffer, resolved}, buffers[] = {depth, color};
  gl.DeleteFramebuffers(2, framebuffers);
  gl.DeleteRenderbuffers(2, buffers);
  *this = {.depthBits = depthBits, .samples = samples};
}

GLuint TextureOnGpu::Framebuffer(const Texture& texture) {
  TextureOnGpu& t = Of(texture);
  if (!t.target) Fail("one can only draw into a texture that was made as a target");
  if (!t.names[0]) t.MakeName();
  if (!t.target->framebuffer) t.target->Make(t);
  t.target->isDrawn = true;
  if (std::exchange(t.target->drawnIn, Now.frame) != Now.frame) {
    t.target->isOld = true;
    if (t.readIn == Now.frame) StillPicture::Renew();  // each frame builds on the last one
  }
  return t.target->framebuffer;
}
void TargetOnGpu::Resolve(const TextureOnGpu& texture) {
  if (!resolved || !std::exchange(isDrawn, false)) return;
  gl.BindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
  gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved);
  gl.BlitFramebuffer(0, 0, texture.width, texture.height, 0, 0, texture.width, texture.height, GL_COLOR_BUFFER_BIT,
                     GL_NEAREST);
  Drawing::ForgetTarget();
}
void TextureOnGpu::FreeUnused(const Texture& target, int64_t patience) {
  TextureOnGpu& its = Of(target);
  if (its.names[0] && Now.frame - its.target->drawnIn > patience) its.Free(), Drawing::ForgetTarget();
}
}  // namespace engine
