/*
 * Runs one capture while frames are drawn and one while none are, to see both endings.
 */
#include "game/actions/framework/screen_capture.h"

#include <thread>

#include "engine/files.h"
#include "testing/folder.h"
#include "testing/picture.h"

namespace VX {
namespace {
using ScreenCaptureTest = PictureTest;

TEST_F(ScreenCaptureTest, EndsWithTheNewFileOrWithAnError) {
  const TestFolder folder;
  const std::string path = Files::Saved("screen.png");
  Files::Write(path, "old");
  Task capture = ScreenCapture::Exec("screen.png");
  for (int i = 0; i < 1000 && capture.Step(); ++i, std::this_thread::sleep_for(std::chrono::milliseconds(5))) Draw();
  EXPECT_TRUE(Files::Read(path).value_or("").starts_with("\x89PNG"));

  const int errors = LoggedErrors();
  Task unseen = ScreenCapture::Exec("screen.png");
  int frames = 0;
  // The world steps without drawing, so only the time limit can end the task. The bound of 400
  // frames shows that it did, and the earlier picture must be gone.
  for (; frames < 1000 && unseen.Step(); ++frames) World::Step();
  EXPECT_LT(frames, 400);
  EXPECT_EQ(LoggedErrors(), errors + 1);
  EXPECT_FALSE(Files::Exists(path));
}
}  // namespace
}  // namespace VX
