// Asks, and stays until it is told to close.
#pragma once

#include "game/ui/popup/simple_popup.h"

namespace Live {
using namespace engine;

class Dialog : public VX::VX_SimplePopup {
  FIELDS_OF(Dialog, VX::VX_SimplePopup, yes_, no_, input_, count_)

 public:
  Event<bool> Answered;  // whether with yes; the back key says no, where there is one
  Ref<InputField> Input() const { return input_; }
  void OnBackKey() override { (no_ ? no_ : yes_)->Clicked(); }
  void Update() override;

 protected:
  void OnAwake() override;

 private:
  Ref<Button> yes_, no_;  // a notice has only one of them
  Ref<InputField> input_;
  Ref<Text> count_;  // of its signs
};
}  // namespace Live
