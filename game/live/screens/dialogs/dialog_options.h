// A mixing desk for who has paused a live. What is changed there is heard and seen at once, and kept.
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
