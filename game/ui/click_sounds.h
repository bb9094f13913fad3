// Lets all buttons below it be heard, through the SoundSource on its object.
#pragma once

#include "engine/canvas.h"
#include "engine/sound.h"

namespace Ui {
using namespace engine;

class ClickSounds : public Component {
  FIELDS_OF(ClickSounds, Component, click, on, off)

 public:
  Id click{"ui_decide"}, on{"ui_toggle_on"}, off{"ui_toggle_off"};  // cues; the others are for toggles
  void Start() override;
  void Play(Id cue);
};
}  // namespace Ui
