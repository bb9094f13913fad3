// A card learns from items and from other cards. The chosen ones stand on the five lines that lead to it, and
// all that it would gain is shown before anything is used up.
#pragma once

#include "game/screens/cards/growth/materials.h"
#include "game/screens/item_counter.h"

namespace Live {
// An item or a card on the lines.
class ChosenMaterial : public Component {
  FIELDS_OF(ChosenMaterial, Component, item_, card_, badge_, count_)

 public:
  void ShowItem(const ItemData& item);
  void ShowCard(int cardNo, int more);  // more: how many others there is no place for

 private:
  Ref<VX::VX_ImageCustom> item_, card_;
  Ref<GameObject> badge_;
  Ref<Text> count_;
};

// The result of a practice.
class PracticeResult : public Component {
  FIELDS_OF(PracticeResult, Component, arch_, card_, figure_, title_, before_, now_, most_, gain_, bars_, values_,
            gains_, skill_, skillName_, skillBefore_, skillWay_, skillNow_, rewards_, rewardPictures_, rewardCounts_)

 public:
  void Show();

 private:
  void ShowValues(const CardPair& before, const CardPair& now);
  void ShowRewards();

  Ref<GameObject> arch_;  // of a great success
  Ref<AlbumCell> card_;
  Ref<Image> figure_;
  Ref<Text> title_;
  Ref<Ui::Digits> before_, now_;
  Ref<Text> most_, gain_;
  std::vector<Ref<GameObject>> bars_;
  std::vector<Ref<Text>> values_, gains_;
  Ref<Image> skill_;
  Ref<Text> skillName_, skillBefore_;
  Ref<GameObject> skillWay_;
  Ref<Text> skillNow_;
  Ref<GameObject> rewards_;
  std::vector<Ref<VX::VX_ImageCustom>> rewardPictures_;
  std::vector<Ref<Text>> rewardCounts_;
  std::vector<Tween> growth_;
};

class PracticeScreen : public Component {
  FIELDS_OF(PracticeScreen, Component, base_, change_, chosen_, room_, level_, way_, nextLevel_, most_, now_, then_,
            exp_, skill_, skillName_, skillLevel_, skillWay_, nextSkill_, chance_, items_, cards_, cardsTab_, auto_,
            clear_, start_, board_, result_, again_, next_)

 public:
  void Start() override;

 private:
  void ShowCard();  // another one, or the same one after the practice
  void Refresh();   // after another choice
  void ShowChosen();
  void ShowGain();
  void ChooseCard();
  void Recommend();
  void Practice();
  Task Learn();
  void Open(bool isResult);

  Ref<AlbumCell> base_;
  Ref<Button> change_;
  std::vector<Ref<ChosenMaterial>> chosen_;
  Ref<Text> room_;
  Ref<Ui::Digits> level_;
  Ref<GameObject> way_;  // the arrow to the next level
  Ref<Ui::Digits> nextLevel_;
  Ref<Text> most_;
  Ref<GameObject> now_, then_;  // the bars of the experience
  Ref<Text> exp_;
  Ref<Image> skill_;
  Ref<Text> skillName_, skillLevel_;
  Ref<GameObject> skillWay_;
  Ref<Text> nextSkill_, chance_;
  std::vector<Ref<ItemCounter>> items_;
  Ref<MaterialList> cards_;
  Ref<Toggle> cardsTab_;
  Ref<Button> auto_, clear_, start_;
  std::vector<Ref<GameObject>> board_;
  Ref<PracticeResult> result_;
  Ref<Button> again_, next_;
  bool isWaiting_ = false;  // for the server
};
}  // namespace Live
