/*
 * Fills the Text when the object awakes, and again when MessageManager reports a change, so that
 * it follows the language.
 */
#include "game/data/texts/caption.h"

#include "game/data/texts/message_manager.h"

namespace Live {
REGISTER(Caption)

void Caption::Awake() {
  MessageManager::Instance()->Changed.Add(this, &Caption::Show);
  Show();
}
void Caption::Show() {
  const std::string text = MessageManager::Instance()->GetRawMessage(id);
  const std::vector<FormatArg> arguments(values.begin(), values.end());
  // Without values the message skips the formatting, so braces in it stay as they are.
  Object()->Get<Text>()->text = values.empty() ? text : FormatArgs(text, arguments.data(), arguments.size());
}
}  // namespace Live
