// Sells packs of stones. They stand in a row like the pipes of an organ. The platform's store tells the prices and
// takes the money, and the game server gives the stones.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/api/records/shop/purchase.h"
#include "game/app/flow/figures/navigate_character_manager.h"
#include "game/framework/words.h"
#include "game/ui/digits.h"

namespace Live {
class StonePipe : public Component {
  FIELDS_OF(StonePipe, Component, count_, extra_, extraCount_, first_, price_, waiting_)

 public:
  void Show(const Api::CoinPack& pack);
  void ShowPrice(const std::string& price);

 private:
  Ref<Ui::Digits> count_;
  Ref<GameObject> extra_;
  Ref<Ui::Digits> extraCount_;
  Ref<GameObject> first_;
  Ref<Text> price_;
  Ref<GameObject> waiting_;  // for the price
};

class StoneShop : public Component {
  FIELDS_OF(StoneShop, Component, pipes_, row_, held_, law_, rules_, navigator_)

 public:
  void Start() override;
  void Update() override;

 private:
  struct Offer {
    Api::CoinPack pack;
    std::string price;
    Ref<StonePipe> pipe;
  };
  Task Load();
  void Ask(size_t index);
  Task Buy(Api::CoinPack pack);

  std::vector<Ref<StonePipe>> pipes_;  // one for each line; the packs are copies of them
  Ref<GameObject> row_;
  Ref<Text> held_;
  Ref<Button> law_, rules_;
  Ref<NavigateCharacterManager> navigator_;

  std::vector<Offer> offers_;
  std::pair<int, int> shown_{-1, -1};  // paid and free stones
  bool isBusy_ = false;
};
}  // namespace Live
