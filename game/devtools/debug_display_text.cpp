#include "game/devtools/debug_display_text.h"

#include "engine/format.h"
#include "game/devtools/debug_menu.h"

namespace Live {
REGISTER(DebugDisplayText)

void DebugDisplayText::AddLog(const std::string& line, ColorTag color) {
  static constexpr const char* codes[] = {"#000000", "#ffffff", "#ff7f7f", "#7fff7f", "#7fffff", "#ffff7f", "#ffbf7f"};
  if (!text_) {
    background_ = Object()->Add<Image>();
    text_ = AddText(AddPlace("Lines", Object(), {.from = vec2(8), .to = vec2(-8)}), 17);
    text_->verticalAlign = Text::Top;
  }
  lines_ += Format("<color={0}>{1}</color><br>", codes[color], line);
  text_->text = lines_;
  background_->color = {0, 0, 0, 0.7f};
}
void DebugDisplayText::ClearLog() {
  lines_.clear();
  if (!text_) return;
  text_->text.clear();
  background_->color = kClear;
}
}  // namespace Live
