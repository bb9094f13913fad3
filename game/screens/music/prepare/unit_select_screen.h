// The unit before a live: its five cards with the guest's beside them, and their strength together. A tap on a card
// opens a list to choose another one, and the unit is saved as soon as it is complete.
#pragma once

#include <array>

#include "game/app/flow/instant_behaviour.h"
#include "game/data/player/player_data_utility.h"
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

class UnitSelectScreen : public InstantBehaviour<UnitSelectScreen> {
  FIELDS_OF(UnitSelectScreen, Component, song_, unitName_, back_, next_, cards_, guest_, total_, match_, matchSign_,
            life_, bars_, values_, leader_, guestLeader_, noCentre_, recommend_, go_)

 public:
  struct Leader {
    Ref<GameObject> row;
    Ref<VX::VX_ImageCustom> picture;
    Ref<Text> name, text;
    FIELDS(Leader, row, picture, name, text)
  };

  void Awake() override;
  void Refresh();
  void Save();

 private:
  void Turn(int by);  // to another unit
  void ChooseCard(size_t place);
  void Recommend();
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
  Ref<GameObject> noCentre_;  // tells how a team begins
  Ref<Button> recommend_, go_;
  std::vector<Tween> growth_;
};
}  // namespace Live
