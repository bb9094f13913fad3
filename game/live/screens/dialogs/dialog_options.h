// The settings of a live that the player can change in a pause. Changes take effect at once and are saved.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"

namespace Live::InGame {
class DialogOptions : public DialogBase {
  FIELDS_OF(DialogOptions, DialogBase, sliders_, tapSound_)

 public:
  void Fill(const InGameCore& core) override;

 private:
  std::vector<Ref<Slider>> sliders_;  // music, effects, voices, calls of the audience, brightness; each in ten steps
  Ref<Toggle> tapSound_;
};
}  // namespace Live::InGame
