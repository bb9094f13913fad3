// The sheet on which the player says which cards the album shows, and in which order. The album follows at once.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/screens/cards/card_album.h"

namespace Live {
class CardSort : public Dialog {
  FIELDS_OF(CardSort, Dialog, rising_, falling_, keys_, rarities_, attributes_, canEvolve_, canPractice_, found_, show_,
            reset_)

 public:
  void Lead(Ref<CardAlbum> album);

 private:
  void ShowChoice();
  void Tell();

  Ref<Toggle> rising_, falling_;
  std::vector<Ref<Toggle>> keys_;                   // as in cardSortKeys
  std::vector<Ref<Toggle>> rarities_, attributes_;  // from 1 on
  Ref<Toggle> canEvolve_, canPractice_;
  Ref<Text> found_, show_;  // how many
  Ref<Button> reset_;
  Ref<CardAlbum> album_;
};
}  // namespace Live
