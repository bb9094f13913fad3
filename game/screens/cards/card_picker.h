// The list in which the player chooses one of his cards: for a unit, to learn or to evolve.
//
//   VX::VX_UI_PopupManager::CreateOncePopup<UnitCardPopup>("dialogs/unit-card")
//       ->Open(AttributeType::NONE, [=](int cardNo) { ... });
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/screens/cards/card_album.h"

namespace Live {
class UnitCardList : public VX::VX_ScrollViewBase<AlbumCell, CardPair> {
  FIELDS_OF(UnitCardList, VX_ScrollViewBase)

  void SetTheContents(AlbumCell& cell, int, const CardPair& card) override { cell.Show(card); }
};
class UnitCardPopup : public LIVE_PopupBase {
  FIELDS_OF(UnitCardPopup, LIVE_PopupBase, cards_, persons_)

 public:
  using LIVE_PopupBase::Open;
  // All cards that can take a place, the strongest ones in a song of this attribute first.
  void Open(AttributeType music, std::function<void(int cardNo)> choose);
  void Open(std::vector<CardPair> cards, std::function<void(int cardNo)> choose);  // only these, in this order

 private:
  Ref<UnitCardList> cards_;
  std::vector<Ref<Toggle>> persons_;  // a tab for all idols, then one for each
};
}  // namespace Live
