// Text input with the system's keyboard and input method.
#pragma once

#include <string_view>

#include "engine/maths.h"
#include "engine/ref.h"

namespace engine {
class Typist {
 public:
  virtual ~Typist() = default;
  virtual void OnText(std::string_view text) = 0;  // final text, also from the clipboard
  // The text that the user is still composing, and the position of the cursor in it. Empty when the composition ends.
  virtual void OnComposition(std::string_view text, int cursor) = 0;
  // "Left", "Right", "Home" and "End", also with "Shift+"; "Backspace", "Delete", "Return", "Escape"; "Ctrl+A",
  // "Ctrl+C", "Ctrl+X".
  virtual void OnKey(std::string_view key) = 0;
};

// Sends all keys to the typist instead of using them as fingers or as the back key. The system shows its keyboard, and
// the list of candidates beside the rectangle `pixels`. A second call changes the typist or the rectangle.
void StartTyping(Ref<Typist> into, const Rect& pixels);
void StopTyping();
}  // namespace engine
