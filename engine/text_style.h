// Rare options of texts and input fields. Both stand on the object of the widget; after a change the text must be told
// to Rebuild.
#pragma once

#include "engine/text.h"

namespace engine {
class TextEffects : public Component {
  FIELDS_OF(TextEffects, Component, effects, gradient, across, down, overflow, page, isKerned, paragraphSpacing)

 public:
  enum Effect { Bold, Italic, SubScript, SuperScript, LowerCase, UpperCase, SmallCaps, Strikethrough, Underline };
  std::vector<Effect> effects;
  enum Span { Character, Line, Paragraph };
  std::vector<Color> gradient;                // upper left, upper right, lower left, lower right
  Span across = Character, down = Character;  // how far the gradient goes before it begins again
  // What becomes of text that is larger than its rectangle. Pages: only the lines of one page are shown.
  enum Overflow { Overflows, Ellipsis, Truncates, Pages };
  Overflow overflow = Overflows;
  int page = 1;
  bool isKerned = true;
  float paragraphSpacing = 0;  // above a line that follows a line break, times the size
};
NAMES(TextEffects::Span, Character, Line, Paragraph)
NAMES(TextEffects::Overflow, Overflows, Ellipsis, Truncates, Pages)
NAMES(TextEffects::Effect, Bold, Italic, SubScript, SuperScript, LowerCase, UpperCase, SmallCaps, Strikethrough,
      Underline)

class FieldStyle : public Component {
  FIELDS_OF(FieldStyle, Component, accepts, selectionColor, caretBlinkRate, isRich, transition, states)

 public:
  enum Accepts { Everything, Digits, Alphanumeric };
  enum Transition { ColorAndSprite, None, ColorTint, SpriteSwap, Animation };  // how a change of state is shown
  // The colors and sprites of the Image on the object.
  struct State {
    Color color = kWhite;
    Ref<Sprite> sprite;  // none: that of the Image
    Id trigger = {};     // of the Animator on the object
    FIELDS(State, color, sprite, trigger)
  };
  Accepts accepts = Everything;
  Color selectionColor = kClear;  // clear: a pale caretColor
  float caretBlinkRate = 1;       // a second; 0: it stays
  bool isRich = false;            // tags take effect while nobody types
  Transition transition = ColorAndSprite;
  std::vector<State> states;  // at rest, while the player types, while it is pressed, and while it takes no touches
  void LateUpdate() override;

 private:
  size_t shown_ = 0;  // state
};
NAMES(FieldStyle::Accepts, Everything, Digits, Alphanumeric)
NAMES(FieldStyle::Transition, ColorAndSprite, None, ColorTint, SpriteSwap, Animation)
}  // namespace engine
