// A window that rises on five sheets in front of everything, asks, and stays until it is told to leave.
#pragma once

#include "engine/canvas.h"

namespace Ui {
using namespace engine;

class Dialog : public Component {
  FIELDS_OF(Dialog, Component, curtain_, window_, sheets_, yes_, no_, input_, count_)

 public:
  static Ref<Dialog> Front();  // the one opened last, also while it leaves; none: there is no dialog

  Event<bool> Answered;  // whether with yes; the back key says no
  Ref<InputField> Input() const { return input_; }
  void Leave();  // and ends

  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void Answer(bool yes);
  Task Rise();
  Task Sink();
  Ref<Image> curtain_;
  Ref<Group> window_;
  std::vector<Ref<Image>> sheets_;  // the uppermost first
  Ref<Button> yes_, no_;            // a notice has only one of them
  Ref<InputField> input_;
  Ref<Text> count_;  // of its signs
  bool isLeaving_ = false;
};
}  // namespace Ui
