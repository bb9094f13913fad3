// A text that moves through its frame when it is too long for it:
//
//   "Title": {"Mask": {}, "MusicNameScroll": {"inScrollText": "Words"}, "children": {"Words": {"Text": {...}}}}
#pragma once

#include "engine/task.h"
#include "engine/text.h"

namespace Live {
using namespace engine;

class MusicNameScroll : public Component {
  FIELDS_OF(MusicNameScroll, Component, inScrollText, backScrollType, moveTextPerSecond, moveReturnTime, moveWaitSecond)

 public:
  enum class ScrollBackType {
    Left,     // runs out on the left and comes back from the right
    Right,    // stops at its end and runs back
    Replace,  // runs out on the left and appears again
  };
  Ref<Text> inScrollText;
  ScrollBackType backScrollType = ScrollBackType::Right;
  float moveTextPerSecond = 200, moveReturnTime = 0.23f, moveWaitSecond = 1.5f;

  void SetText(const std::string& text);
  void OnEnable() override;
  void OnDisable() override { scrolling_.Stop(); }

 private:
  Task Scroll(float text, float frame);
  TaskHandle scrolling_;
};
NAMES(MusicNameScroll::ScrollBackType, Left, Right, Replace)
}  // namespace Live
