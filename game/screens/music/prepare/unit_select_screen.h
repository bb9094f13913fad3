// The unit before a live: its five cards with the guest's beside them, and their strength together. A tap on a card
// opens a list to choose another one, and the unit is saved as soon as it is complete.
#pragma once

#include <array>

#include "game/app/flow/instant_behaviour.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/music/song_popups.h"

namespace Live {
class UnitCard : public Component {
  FIELDS_OF(UnitCard, Component, card_, empty_, picture_, attribute_, plus_, level_, sheets_, skill_, skillName_)

 public:
  void Show(const MasterCard* card, int level);  // null: an empty place
  Event<> Tapped;
  void Awake() override;

 private:
  Ref<GameObject> card_, empty_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> attribute_;
  Ref<GameObject> plus_;
  Ref<Text> level_;
  std::vector<Ref<GameObject>> sheets_;  // one more for each rarity
  Ref<Image> skill_;
  Ref<Text> skillName_;
  const MasterCard* shown_ = nullptr;
};

// All cards that can take a place, the strongest ones first.
class UnitCardList : public VX::VX_ScrollViewBase<AlbumCell, CardPair> {
  FIELDS_OF(UnitCardList, VX_ScrollViewBase)

  void SetTheContents(AlbumCell& cell, int, const CardPair& card) override { cell.Show(card); }
};
class UnitCardPopup : public LIVE_PopupBase {
  FIELDS_OF(UnitCardPopup, LIVE_PopupBase, cards_, persons_)

 public:
  using LIVE_PopupBase::Open;
  void Open(AttributeType music, std::function<void(int cardNo)> choose);
  void Open(std::vector<CardPair> cards, std::function<void(int cardNo)> choose);  // only these, in this order

 private:
  Ref<UnitCardList> cards_;
  std::vector<Ref<Toggle>> persons_;  // a tab for all idols, then one for each
};

// All cards that count in a live: the five and the supporting cards, and in the prepared one the guest's too.
PlayerDataUtility::CardParameters StrengthOf(const std::vector<int>& mainCardNumbers, AttributeType music,
                                             bool hasGuest = true);

class UnitSelectScreen : public InstantBehaviour<UnitSelectScreen> {
  FIELDS_OF(UnitSelectScreen, Component, song_, unitName_, back_, next_, cards_, guest_, total_, match_, matchSign_,
            life_, bars_, values_, leader_, guestLeader_, recommend_, go_)

 public:
  // The places from left to right, as indexes of the unit's cards. On the stage they dance in the same order.
  static constexpr size_t places[] = {3, 1, 0, 2, 4};
  struct Leader {
    Ref<GameObject> row;
    Ref<VX::VX_ImageCustom> picture;
    Ref<Text> name, text;
    FIELDS(Leader, row, picture, name, text)
  };

  void Awake() override;
  void Refresh();
  void PrepareUnit();  // hands the unit over to the live

 private:
  void Turn(int by);  // to another unit
  void ChooseCard(size_t place);
  void Recommend();
  void Save();
  void ShowStrength();
  static void Show(const Leader& leader, const MasterCard* card);

  Ref<SongHead> song_;
  Ref<Text> unitName_;
  Ref<Button> back_, next_;
  std::vector<Ref<UnitCard>> cards_;  // from left to right; the unit's leader stands in the middle
  Ref<UnitCard> guest_;
  Ref<Ui::Digits> total_;
  Ref<Text> match_, life_;
  Ref<Image> matchSign_;
  std::vector<Ref<GameObject>> bars_;
  std::vector<Ref<Text>> values_;
  Leader leader_, guestLeader_;
  Ref<Button> recommend_, go_;
  std::vector<Tween> growth_;
};
}  // namespace Live
