// The screen on which the player recovers stamina: with food, as much of each as he likes, or at once with stones.
#pragma once

#include "engine/text.h"
#include "game/api/api_call.h"
#include "game/api/records/shop/shop.h"
#include "game/screens/item_counter.h"
#include "game/screens/shop/item_data_holder.h"

namespace Live {
// One kind of food with the number that the player wants to use.
class Snack : public ItemCounter {
  FIELDS_OF(Snack, ItemCounter, rim_, gain_)

 public:
  void Show(const ItemData& food);

 private:
  Ref<GameObject> rim_;  // visible while the player wants some of it
  Ref<Text> gain_;
};

class ShopRecoverStamina : public Component {
  FIELDS_OF(ShopRecoverStamina, Component, snack_, row_, now_, next_, then_, most_, gain_, gainText_, time_, lines_,
            gainLines_, stones_, recover_, speech_)

 public:
  // The player's data has changed when `done` runs. After a refusal the player has been told why.
  void UseRecoverStaminaItem(std::vector<Api::PlayerItem> items, OnAnswer<Api::ResponseShopStaminaByItem> done,
                             std::function<void()> failed);
  void UseRecoverStaminaMoney(int amount, OnAnswer<Api::ResponseShopStaminaByCoin> done, std::function<void()> failed);
  static std::string RecoverExplanation(int cost);  // asks whether to pay so many stones

  void Start() override;
  void Update() override;

 private:
  void ShowFood();
  void Eat();
  void Pay();
  void Finish();

  Ref<Snack> snack_;  // the first of its row, of which the others are copies
  Ref<GameObject> row_;
  Ref<Ui::Digits> now_, then_;
  Ref<GameObject> next_;  // the arrow between them
  Ref<Text> most_;
  Ref<GameObject> gain_;  // the mark at the end of the recovered part of the bar
  Ref<Text> gainText_, time_;
  Ref<GameObject> lines_, gainLines_;
  Ref<Button> stones_, recover_;
  Ref<Text> speech_;  // she knows whether there is room for more

  Ref<ItemDataHolder> food_;
  std::vector<Ref<Snack>> snacks_;
  float share_ = 0, gainShare_ = 0;  // of the whole gauge
  bool isWaiting_ = false;           // for the server
};
}  // namespace Live
