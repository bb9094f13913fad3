/*
 * Loads the sound effects and plays a cue when a button below this object is clicked.
 */
#include "game/ui/click_sounds.h"

#include "engine/files.h"

namespace Ui {
REGISTER(ClickSounds)

void ClickSounds::Start() {
  CueSheets::Add("effects", Files::BuiltIn("sound/effects.cue"), Files::BuiltIn("sound/effects.bank"));
  Button::AnyClicked.Add(this, [this](Button& button) {
    // AnyClicked reports buttons from everywhere; with nested ClickSounds, only the one that
    // GetAbove finds plays.
    if (button.Object()->GetAbove<ClickSounds>() != this) return;
    const auto* const toggle = dynamic_cast<Toggle*>(&button);
    Play(!toggle ? click : toggle->IsOn() ? on : off);
  });
}
void ClickSounds::Play(Id cue) {
  const Ref<SoundSource> source = Object()->Get<SoundSource>();
  source->sheet = "effects";
  source->cue = cue;
  source->Play();
}
}  // namespace Ui
