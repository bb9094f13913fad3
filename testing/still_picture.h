// For tests of pictures that are not drawn again.
#pragma once

#include <GLES3/gl3.h>

#include <vector>

#include "engine/camera.h"
#include "engine/platform/screen.h"
#include "engine/program/frame.h"
#include "engine/render/still_picture.h"
#include "engine/software/changes.h"

namespace engine {
// While one exists, pictures are drawn as in a window on a machine without a graphics processor.
struct OnlyChanges {
  OnlyChanges() { Software::DrawOnlyChanges(); }
  ~OnlyChanges() { StillPicture::drawChanges = nullptr; }
  OnlyChanges(const OnlyChanges&) = delete;
};

// Whether the screen shows what would be drawn now. The next frame does not notice this test: calls of `gl` would lead
// to a whole new picture.
inline bool IsPictureRight() {
  const auto read = [] {
    std::vector<uint32_t> pixels(size_t(ScreenSize().x) * size_t(ScreenSize().y));
    glBindFramebuffer(GL_FRAMEBUFFER, Screen::Framebuffer());
    glReadPixels(0, 0, GLsizei(ScreenSize().x), GLsizei(ScreenSize().y), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
  };
  const std::vector<uint32_t> shown = read();
  StillPicture::Renew();
  DrawWorld();
  return read() == shown;
}
}  // namespace engine
