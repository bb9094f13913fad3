// What the machines of these screens can do, beside what they share with the dialogs.
#include "engine/machine.h"
#include "game/gallery/flow/card_album.h"
#include "game/gallery/flow/card_detail.h"
#include "game/gallery/flow/flow.h"
#include "game/ui/popup/popup_manager.h"

using namespace engine;

namespace Gallery {
namespace {
class GoToScene : public Action {
  FIELDS_OF(GoToScene, Action, _scene)
  In<std::string> _scene;  // none: back to the menu

  After OnEnter() override {
    if (_scene.IsNone()) Flow::Instance()->Leave();
    else Flow::Instance()->ChangeScene(*_scene);
    return Finished;
  }
};
REGISTER(GoToScene)

// Opens the card that is tapped next.
class ShowTappedCard : public Action {
  FIELDS_OF(ShowTappedCard, Action, _album, _popup, _dialog, _opened)
  OwnerObject _album;
  VX::VX_PopupObject _popup;
  Out<Ref<GameObject>> _dialog;
  EventName _opened;

  After OnEnter() override {
    const Ref<CardAlbum> album = _album.Get<CardAlbum>();
    album->NormalTapAction.Add(this, [this, album](const Ref<AlbumCell>& cell) {
      if (isAsked_) return;
      isAsked_ = true;
      const CardInfo& card = album->InfoOf(*album->GetDataByCell(cell));
      const int level = album->GetDataByCell(cell)->level;
      VX::VX_UI_PopupManager::CreateOncePopup<CardDetail>(_popup, this, [=, this](const Ref<CardDetail>& popup) {
        isAsked_ = false;
        if (!popup) return;
        Flow::Instance()->person = card.person;
        popup->Show(card, level);
        popup->Open();
        _dialog = popup->Object();
        Send(_opened);
      });
    });
    return Stays;
  }
  bool isAsked_ = false;
};
REGISTER(ShowTappedCard)
}  // namespace
}  // namespace Gallery
