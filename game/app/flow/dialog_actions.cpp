// What the machine of the dialogs can do.
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/machine.h"
#include "game/app/flow/dialog.h"
#include "game/app/flow/said.h"
#include "game/ui/popup/popup_manager.h"

using namespace engine;
using VX::VX_UI_PopupBase;
using VX::VX_UI_PopupManager;

namespace {
class BackKey : public Component {
  FIELDS_OF(BackKey, Component)

 public:
  void Update() override {
    if (IsBackPressed()) VX_UI_PopupManager::OnBackKey();
  }
};
REGISTER(BackKey)

class OpenDialog : public Action {
  FIELDS_OF(OpenDialog, Action, _popup, _dialog)
  VX::VX_PopupObject _popup;
  Out<Ref<GameObject>> _dialog;

  After OnEnter() override {
    VX_UI_PopupManager::CreateOncePopup<VX_UI_PopupBase>(_popup, this, [this](const Ref<VX_UI_PopupBase>& popup) {
      popup->Open();
      _dialog = popup->Object();
      Finish();
    });
    return Stays;
  }
};
REGISTER(OpenDialog)

class CloseDialog : public Action {
  FIELDS_OF(CloseDialog, Action, _dialog)
  In<Ref<GameObject>> _dialog;

  After OnEnter() override {
    (*_dialog)->Get<VX_UI_PopupBase>()->Close();
    return Finished;
  }
};
REGISTER(CloseDialog)

class WaitForAnswer : public Action {
  FIELDS_OF(WaitForAnswer, Action, _dialog, _yes, _no, _written)
  In<Ref<GameObject>> _dialog;
  EventName _yes, _no;
  Out<std::string> _written;  // in its field

  After OnEnter() override {
    const Ref<Live::Dialog> dialog = (*_dialog)->Get<Live::Dialog>();
    dialog->Answered.Add(this, [this, dialog](bool yes) {
      if (dialog->Input()) _written = dialog->Input()->text;
      Send(yes ? _yes : _no);
    });
    return Stays;
  }
};
REGISTER(WaitForAnswer)

class WaitForButton : public Action {
  FIELDS_OF(WaitForButton, Action, _button, _clicked)
  OwnerObject _button;
  EventName _clicked;

  After OnEnter() override {
    _button.Get<Button>()->Clicked.Add(this, [this] { Send(_clicked); });
    return Stays;
  }
};
REGISTER(WaitForButton)

class ShowText : public Action {
  FIELDS_OF(ShowText, Action, _on, _text, _ja, _name)
  OwnerObject _on;
  In<std::string> _text, _ja, _name;  // the name takes the place of {0}

  After OnEnter() override {
    _on.Get<Text>()->text = Format(Live::Said{*_text, *_ja}.Now(), *_name);
    return Finished;
  }
};
REGISTER(ShowText)
}  // namespace
