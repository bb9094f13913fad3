#include "engine/render/kept_screen.h"

#include "engine/platform/screen.h"

namespace engine {
// Drivers only copy memory if there is no scissor rectangle.
void KeptScreen::Copy(const Gl& driver, const Rect& place) {
  const auto left = GLint(place.min.x), bottom = GLint(place.min.y);
  const auto right = GLint(place.Max().x), top = GLint(place.Max().y);
  driver.BlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void KeptScreen::Take(const Gl& driver, const vec2& size) {
  GLint target = 0;
  driver.GetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
  if (!framebuffer_) {
    driver.GenFramebuffers(1, &framebuffer_);
    driver.GenRenderbuffers(1, &colors_);
  }
  driver.BindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  if (size_ != size) {
    size_ = size;
    driver.BindRenderbuffer(GL_RENDERBUFFER, colors_);
    driver.RenderbufferStorageMultisample(GL_RENDERBUFFER, 0, GL_RGBA8, GLsizei(size.x), GLsizei(size.y));
    driver.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colors_);
  }
  driver.BindFramebuffer(GL_READ_FRAMEBUFFER, Screen::Framebuffer());
  Copy(driver, {vec2(0), size});
  driver.BindFramebuffer(GL_FRAMEBUFFER, GLuint(target));
}

void KeptScreen::Show(const Gl& driver, std::span<const Rect> places) const {
  driver.BindFramebuffer(GL_FRAMEBUFFER, Screen::Framebuffer());
  driver.BindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
  for (const Rect& place : places) Copy(driver, place);
  driver.BindFramebuffer(GL_FRAMEBUFFER, Screen::Framebuffer());
}

void KeptScreen::Free(const Gl& driver) {
  if (!framebuffer_) return;
  driver.DeleteFramebuffers(1, &framebuffer_);
  driver.DeleteRenderbuffers(1, &colors_);
  *this = {};
}
}  // namespace engine
