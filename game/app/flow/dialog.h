// A dialog with a question or a notice. An answer closes it.
#pragma once

#include "game/ui/popup/simple_popup.h"

namespace Live {
using namespace engine;

class Dialog : public VX::VX_SimplePopup {
  FIELDS_OF(Dialog, VX::VX_SimplePopup, yes_, no_, input_, count_)

 public:
  Event<bool> Answered;    // true for yes; the back key answers no, or yes if there is no such button
  bool staysOpen = false;  // when it is answered, until Close is called
  Ref<InputField> Input() const { return input_; }
  void OnBackKey() override { (no_ ? no_ : yes_)->Clicked(); }
  void Update() override;
  Task OnOpenPopupComplete() override;

 protected:
  void OnAwake() override;

 private:
  Ref<Button> yes_, no_;  // a notice has only one button
  Ref<InputField> input_;
  Ref<Text> count_;  // shows the number of characters in the input field
};
}  // namespace Live
