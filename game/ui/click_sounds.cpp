#include "game/ui/click_sounds.h"

#include "engine/files.h"

namespace Ui {
REGISTER(ClickSounds)

void ClickSounds::Start() {
  CueSheets::Add("effects", Files::BuiltIn("sound/effects.cue"), Files::BuiltIn("sound/effects.bank"));
  for (const Ref<Button>& button : Object()->GetAllBelow<Button>(Search::All)) {
    if (const Ref<Toggle> toggle = button.As<Toggle>())
      toggle->Clicked.Add(this, [this, toggle] { Play(toggle->IsOn() ? on : off); });
    else button->Clicked.Add(this, [this] { Play(click); });
  }
}
void ClickSounds::Play(Id cue) {
  const Ref<SoundSource> source = Object()->Get<SoundSource>();
  source->sheet = "effects";
  source->cue = cue;
  source->Play();
}
}  // namespace Ui
