// Text from the system's input method, for the one field that is being edited.
#pragma once

#include <string_view>

#include "engine/maths.h"
#include "engine/ref.h"

namespace engine {
class Typist {
 public:
  virtual ~Typist() = default;
  virtual void OnText(std::string_view text) = 0;  // finished signs, also from the clipboard
  // Signs that are still being chosen, and where the cursor stands among them; empty when that is over.
  virtual void OnComposition(std::string_view text, int cursor) = 0;
  // "Left", "Right", "Home", "End", "Backspace", "Delete", "Return", "Escape"; with "Ctrl+" A, C, X; with "Shift+" the
  // first four.
  virtual void OnKey(std::string_view key) = 0;
};

// Until then keys are fingers and "back"; from then on they write. The system shows its keyboard, and its candidates
// beside `pixels`. Called again it moves them, or writes for somebody else.
void StartTyping(Ref<Typist> into, const Rect& pixels);
void StopTyping();
}  // namespace engine
