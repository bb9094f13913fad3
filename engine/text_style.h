// Rare options of texts and input fields. Both stand on the object of the widget; after a change
// the text must be told to Rebuild.
#pragma once

#include "engine/text.h"

namespace engine {
class TextEffects : public Component {
  FIELDS_OF(TextEffects, Component, effects, gradient)

 public:
  enum Effect { Bold, Italic, SubScript, SuperScript, LowerCase, UpperCase, SmallCaps, Strikethrough, Underline };
  std::vector<Effect> effects;
  std::vector<Color> gradient;  // of each character: upper left, upper right, lower left, lower right
};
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
