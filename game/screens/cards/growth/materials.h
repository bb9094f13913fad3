// Cards that the player gives away: for money, or for the sake of another card. Which ones he has chosen is in the
// CardDataHolder.
#pragma once

#include "game/screens/cards/card_album.h"

namespace Live {
namespace Materials {
// The message that tells why a card has to stay: it is locked, or in a team. Empty for all others.
MessageId WhyItStays(const Api::PlayerCard& card);
// Chooses the card, or no longer. False if it has to stay, or if `most` are chosen already.
bool Flip(const CardPair& card, int most);
std::vector<CardPair> All();  // that need not stay, except the card that grows; the commonest first
// Asks first if the player would miss some of the chosen cards. `aboutRareOnes` is the question about those that are
// more than common; without it only cards that have grown are worth a question.
void Use(const char* aboutRareOnes, std::function<void()> agreed);
// Tells the player why nothing was chosen for him.
void TellOfNone(const char* why);
// Their numbers, from which some are chosen for the player. Those that have grown come last, for he would miss them.
std::vector<int> NumbersOf(std::vector<CardPair> cards);
}  // namespace Materials

// Lies over a card in a list, and shows its place among the chosen ones, or why it has to stay.
class MaterialMark : public Component {
  FIELDS_OF(MaterialMark, Component, chosen_, number_, veil_, reason_)

 public:
  void Show(const CardPair& card);

 private:
  Ref<GameObject> chosen_;
  Ref<Text> number_;
  Ref<GameObject> veil_;
  Ref<Text> reason_;
};

class MaterialList : public VX::VX_ScrollViewBase<AlbumCell, CardPair> {
  FIELDS_OF(MaterialList, VX_ScrollViewBase, empty_)

 public:
  void Show(std::vector<CardPair> cards);
  void ShowMarks() { ResetDisplayingCellData(); }

 private:
  void SetTheContents(AlbumCell& cell, int, const CardPair& card) override;
  Ref<GameObject> empty_;
};
}  // namespace Live
