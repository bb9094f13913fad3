// Colored lines on the screen, for trials:
//
//   GameObject::Make("Log", canvas)->Add<DebugDisplayText>()->AddLog("the door opens", DebugDisplayText::Green);
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
class DebugDisplayText : public Component {
  FIELDS_OF(DebugDisplayText, Component)

 public:
  enum ColorTag { Black, White, Red, Green, Blue, Yellow, Orange };
  void AddLog(const std::string& line, ColorTag color = White);
  void ClearLog();
  const std::string& Lines() const { return lines_; }

 private:
  Ref<Image> background_;
  Ref<Text> text_;
  std::string lines_;
};
}  // namespace Live
