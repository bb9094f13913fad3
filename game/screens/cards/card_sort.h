// The dialog that filters and sorts the card list. The list changes at once.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/screens/cards/card_album.h"

namespace Live {
class CardSort : public Dialog {
  FIELDS_OF(CardSort, Dialog, rising_, falling_, keys_, rarities_, attributes_, canEvolve_, canPractice_, isLocked_,
            hasNewForm_, found_, show_, reset_)

 public:
  void Lead(Ref<CardAlbum> album);  // connects the dialog with the list

 private:
  void ShowChoice();
  void Tell();  // shows the number of matching cards

  Ref<Toggle> rising_, falling_;
  std::vector<Ref<Toggle>> keys_;                   // as in cardSortKeys
  std::vector<Ref<Toggle>> rarities_, attributes_;  // the first one is for the value 1
  Ref<Toggle> canEvolve_, canPractice_, isLocked_, hasNewForm_;
  Ref<Text> found_, show_;  // texts with the number of matching cards
  Ref<Button> reset_;
  Ref<CardAlbum> album_;
};
}  // namespace Live
