// The settings of a live that the player can change in a pause. Changes take effect at once and are saved.
#pragma once

#include "game/live/screens/dialogs/dialog_base.h"

namespace Live::InGame {
class DialogOptions : public DialogBase {
  FIELDS_OF(DialogOptions, DialogBase, sliders_, tapSound_)

 public:
  void Fill(const InGameCore& core) override;

 private:
  // Music and voices, and if notes are played also effects, calls of the audience and brightness; each in ten steps.
  std::vector<Ref<Slider>> sliders_;
  Ref<Toggle> tapSound_;
};
}  // namespace Live::InGame
