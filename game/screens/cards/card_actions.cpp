// Actions of the card screens.
#include <algorithm>

#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/cards/card_detail.h"
#include "game/screens/cards/card_sort.h"
#include "game/screens/idols.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/popup_manager.h"

using namespace engine;

namespace Live {
namespace {
// Opens the card that the player taps, or the one that he comes back to.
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
      SoundUtility::PlaySe(SEConst::Pop);
      Show(*album->GetDataByCell(cell));
    });
    const int open = std::exchange(Session<OpenCard>().number, 0);
    // Another card may have taken it in.
    const bool isThere = std::ranges::count(PlayerDataUtility::GetPlayerCardNoList(), open) > 0;
    if (isThere && GameManager::Instance()->HasGoneBack()) Show(CardPair(*PlayerDataUtility::FindPlayerCard(open)));
    return Stays;
  }
  void Show(const CardPair& card) {
    isAsked_ = true;
    VX::VX_UI_PopupManager::CreateOncePopup<CardDetail>(_popup, this, [=, this](const Ref<CardDetail>& popup) {
      isAsked_ = false;
      if (!popup) return;
      Session<ShownIdol>().id = card.masterCard->CharacterId;
      popup->Answered.Add(popup, [this, number = card.playerCard.CardNo](bool isProfile) {
        if (isProfile) Session<OpenCard>().number = number;
        else _album.Get<CardAlbum>()->ShowCards();  // the player may have locked the card
      });
      popup->Show(card);
      popup->Open();
      _dialog = popup->Object();
      Send(_opened);
    });
  }
  bool isAsked_ = false;
};
REGISTER(ShowTappedCard)

// Opens the dialog that filters and sorts the album.
STAYING_ACTION(SortCards, OwnerObject _album, const VX::VX_PopupObject& _popup, Out<Ref<GameObject>> _dialog,
               EventName _opened) {
  VX::VX_UI_PopupManager::CreateOncePopup<CardSort>(_popup, this, [=, this](const Ref<CardSort>& popup) {
    if (!popup) return Finish();
    popup->Lead(_album.Get<CardAlbum>());
    popup->Open();
    _dialog = popup->Object();
    Send(_opened);
  });
}
}  // namespace
}  // namespace Live
