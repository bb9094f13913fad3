#include "engine/platform/screen.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {
TEST(Screens, AreAPictureInMemoryOfAnySize) {
  Screen::Open({.width = 64, .height = 32, .border = {4, 0, 8, 2}});
  EXPECT_EQ(Screen::Size(), vec2(64, 32));
  EXPECT_EQ(Screen::SafeArea().Max(), vec2(56, 30));

  Screen::Open({.width = 200, .height = 100});  // resizes the same screen
  EXPECT_EQ(Screen::SafeArea().size, vec2(200, 100));
  const auto clear = reinterpret_cast<decltype(&glClear)>(Screen::GlFunction("glClear"));
  ASSERT_TRUE(clear);
  glBindFramebuffer(GL_FRAMEBUFFER, Screen::Framebuffer());
  for (const float red : {0.0f, 1.0f}) {
    glClearColor(red, 0.2f, 0, 1);
    clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    Screen::Show();
  }
  uint8_t pixel[4] = {};
  glReadPixels(199, 99, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
  EXPECT_TRUE(pixel[0] == 255 && pixel[1] == 51 && pixel[3] == 255);
  EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}
}  // namespace
