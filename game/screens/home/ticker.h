// The line of news at the top of the home screen. Each line comes in, waits, and runs out to the left; the next one
// rises from below.
#pragma once

#include "engine/task.h"
#include "engine/text.h"
#include "game/framework/words.h"

namespace Live {
class HomeTickerAnimation : public Component {
  FIELDS_OF(HomeTickerAnimation, Component, line)

 public:
  Ref<Text> line;
  void StartTickerAnimation();  // with the session's news; the ticker is hidden while there are none

 private:
  Task Run();
  size_t count_ = 0;  // the line that is shown
  std::optional<float> height_;
  TaskHandle running_;
  std::vector<std::string> lines_;
};
}  // namespace Live
