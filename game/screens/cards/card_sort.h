// The sheet on which the player says which cards the album shows, and in which order. The album follows at once.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/screens/cards/card_album.h"

namespace Live {
class CardSort : public Dialog {
  FIELDS_OF(CardSort, Dialog, rising, falling, keys, rarities, attributes, canEvolve, canPractice, found, show, reset)

 public:
  void Lead(Ref<CardAlbum> album);

 private:
  void ShowChoice();
  void Tell();

  Ref<Toggle> rising, falling;
  std::vector<Ref<Toggle>> keys;                  // as CardChoice::Key has them
  std::vector<Ref<Toggle>> rarities, attributes;  // from 1 on
  Ref<Toggle> canEvolve, canPractice;
  Ref<Text> found, show;  // how many
  Ref<Button> reset;
  Ref<CardAlbum> album_;
};
}  // namespace Live
