/*
 * Saves the screen to a file and waits, with a time limit, until the save has answered.
 */
#include "game/actions/framework/screen_capture.h"

#include "engine/camera.h"
#include "engine/files.h"
#include "engine/log.h"

namespace VX {
Task ScreenCapture::Exec(std::string fileName) {
  constexpr double kLongest = 10;  // seconds; a program that draws nothing saves no pictures
  const std::string path = Files::Saved(fileName);
  // The old file goes first, so after a failed save no earlier picture can pass for the new one.
  if (path.empty() || !Files::Remove(path)) co_return;
  Answer<bool> isSaved;
  SaveScreen(path, &isSaved, isSaved);
  const double end = Now.real + kLongest;
  co_await Until([&isSaved, end] { return isSaved.IsOver() || Now.real > end; });
  if (!isSaved.IsOver() || !isSaved.Result()) LogError("the screen is not saved as {0}", fileName);
}
}  // namespace VX
