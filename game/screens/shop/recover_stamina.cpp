#include "game/screens/shop/recover_stamina.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/queries/common.h"
#include "game/data/master/tables/items.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(Snack)
REGISTER(ShopRecoverStamina)

// ---- one kind of food

// Nothing can be used at full stamina.
static bool IsHungry() {
  const Ref<DataManager> session = DataManager::Instance();
  return session->PlayerStamina() < Player().PlayerInfo.MaxStamina;
}

void Snack::Show(const ItemData& food) {
  ItemCounter::Show(food, IsHungry());
  ItemData one = food;
  one.UseCount = 1;
  if (food.ItemType == ItemType::MaxStaminaRecovery) gain_->text = TextOf("WRD70080028");
  else gain_->text = Format("+{0}", ItemUtility::GetStaminaRecoverValue(one));
  rim_->SetActive(food.UseCount > 0);
}

// ---- the screen

void ShopRecoverStamina::Start() {
  food_ = Object()->Add<ItemDataHolder>();
  ShowFood();
  const int cost = MasterCommonUtility::GetNumber(MasterCommonKeyType::life_recovery_cost);
  stones_->Object()->GetBelow<Text>()->text = std::to_string(cost);
  stones_->Clicked.Add(this, &ShopRecoverStamina::Pay);
  recover_->Clicked.Add(this, &ShopRecoverStamina::Eat);
  MessageManager::Instance()->Changed.Add(this, &ShopRecoverStamina::ShowFood);
}

void ShopRecoverStamina::ShowFood() {
  ItemDataList all;
  for (const ItemType type : {ItemType::StaminaRecovery, ItemType::MaxStaminaRecovery})
    for (const MasterItem& item : MasterDataDatabase::FetchAll<MasterItem>()) {
      if (item.ItemType != int(type)) continue;
      const std::shared_ptr<ItemData> held = PlayerDataUtility::FindItemData(item.ItemId);
      all.push_back(held ? held : std::make_shared<ItemData>(type, item.ItemId, 0));
    }
  food_->SetUpData(std::move(all));
  food_->ClearUseCount();
  for (const Ref<Snack>& snack : snacks_) snack->Object()->Destroy();
  snacks_.clear();
  for (const std::shared_ptr<ItemData>& item : food_->dataList) {
    const Ref<Snack> snack = Copy(snack_, row_);
    snack->Object()->SetActive(true);
    snack->Show(*item);
    snack->Changed.Add(this, [=, this](int by) {
      food_->ChangeUseCount(*item, by);
      snack->Show(*item);
    });
    snacks_.push_back(snack);
  }
}

// Stamina recovers while the player looks.
void ShopRecoverStamina::Update() {
  const Ref<DataManager> session = DataManager::Instance();
  const int now = session->PlayerStamina(), most = std::max(Player().PlayerInfo.MaxStamina, 1);
  const int gain = ItemUtility::GetStaminaRecoverValue(food_->dataList);
  now_->value = now;
  then_->value = now + gain;
  for (const Ref<GameObject>& part : {next_, then_->Object(), gain_}) part->SetActive(gain > 0);
  most_->text = Format("/{0}", most);
  gainText_->text = Format("+{0}", gain);
  const int64_t minutes = (session->RemainingStaminaRecoverTime().seconds + 59) / 60;
  time_->text = minutes >= 60 ? Format(TextOf("WRD70080027"), minutes / 60, minutes % 60)
                : minutes > 0 ? Format(TextOf("Shop.FullSoon"), minutes)
                              : TextOf("WRD70080028");

  const auto follow = [](float& share, float to) { share += (to - share) * std::min(12 * Now.delta, 1.0f); };
  follow(share_, std::min(float(now) / float(most), 1.0f));
  follow(gainShare_, std::min(float(now + gain) / float(most), 1.0f));
  const float width = lines_->Parent()->Area().size.x;
  lines_->size.x = width * share_;
  gainLines_->size.x = width * gainShare_;
  gain_->localPosition.x = std::min(width * gainShare_, width - gain_->size.x / 2);

  const MessageId line = now < most ? MessageId("Shop.Hungry") : MessageId("WRD41036000");
  if (speech_->message != line) speech_->Say(line);
  const bool isHungry = IsHungry() && !isWaiting_;
  recover_->isUsable = isHungry && gain > 0;
  stones_->isUsable = isHungry;
}

void ShopRecoverStamina::Eat() {
  std::vector<Api::PlayerItem> items;
  for (const auto& item : food_->dataList) items.push_back({.ItemId = item->ItemId, .Count = item->UseCount});
  UseRecoverStaminaItem(
      std::move(items), [this](const auto&) { Finish(); }, [this] { isWaiting_ = false; });
}
void ShopRecoverStamina::Pay() {
  const int cost = MasterCommonUtility::GetNumber(MasterCommonKeyType::life_recovery_cost);
  if (const int held = Player().PlayerCoinInfo.TotalCoin; held < cost) {
    CommonPopup::Create()->Open(TextOf("WRD3115009E_TITLE"), Format(TextOf("Shop.StonesShort"), cost - held),
                                {{TextOf("WRD70080001"), CommonPopup::ButtonColor::Red,
                                  [] { GameManager::Instance()->ChangeScene("StonesScene"); }},
                                 {TextOf("WRD80001111")}});
    return;
  }
  const auto recover = [cost, self = Ref<ShopRecoverStamina>(this)] {
    if (self)
      self->UseRecoverStaminaMoney(
          cost, [self](const auto&) { self->Finish(); }, [self] { self->isWaiting_ = false; });
  };
  CommonPopup::Create()->Open(
      TextOf("WRD70080002"), RecoverExplanation(cost),
      {{TextOf("WRD70080011"), CommonPopup::ButtonColor::Red, recover}, {TextOf("WRD80001111")}});
}
void ShopRecoverStamina::Finish() {
  isWaiting_ = false;
  SoundUtility::PlaySe(SEConst::Decision);
  GameSystem::Instance()->NotificationBar()->Notify({TextOf("WRD80002040")});
  ShowFood();
}

// The dialog can outlive the screen, as when another one leads to the title.
static OnError Told(Ref<Thing> screen, std::function<void()> failed) {
  const auto closed = [screen, failed = std::move(failed)] {
    if (screen) failed();
  };
  return [closed](const std::string& error) { ApiCallManager::Instance()->ShowApiErrorDialog(error, closed); };
}
void ShopRecoverStamina::UseRecoverStaminaItem(std::vector<Api::PlayerItem> items,
                                               OnAnswer<Api::ResponseShopStaminaByItem> done,
                                               std::function<void()> failed) {
  isWaiting_ = true;
  StartTask(ApiCallManager::Instance()->RecoveryStaminaByItem(std::move(items), std::move(done),
                                                              Told(this, std::move(failed))));
}
void ShopRecoverStamina::UseRecoverStaminaMoney(int amount, OnAnswer<Api::ResponseShopStaminaByCoin> done,
                                                std::function<void()> failed) {
  isWaiting_ = true;
  StartTask(
      ApiCallManager::Instance()->RecoveryStaminaByPaidMoney(amount, std::move(done), Told(this, std::move(failed))));
}
std::string ShopRecoverStamina::RecoverExplanation(int cost) {
  return Format("{0} <color=#ff0033>{1}</color> {2}", TextOf("WRD80000583"), cost, TextOf("WRD80000584"));
}
}  // namespace Live
