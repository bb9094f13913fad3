// Actions of state machines for the shop.
#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/data/master/queries/common.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/shop/recover_stamina.h"
#include "game/ui/then.h"

namespace Live {

// ---- stamina: without an event for the outcome the action finishes

STAYING_ACTION(LIVE_ShopRecoverStamina_RecoverItem, OwnerObject shopRecoverStamina,
               const std::vector<std::shared_ptr<ItemData>>& items, EventName Success, EventName Failed) {
  const auto shop = shopRecoverStamina.Get<ShopRecoverStamina>();
  if (!Assert(shop, "is null, Invalid!")) return Finish();
  std::vector<Api::PlayerItem> used;
  for (const auto& item : items)
    if (item) used.push_back({item->ItemId, item->UseCount});
  shop->UseRecoverStaminaItem(std::move(used), While(this, [=, this](const auto&) { Send(Success); }),
                              While(this, [=, this] { Send(Failed); }));
}
STAYING_ACTION(LIVE_ShopRecoverStamina_RecoverMoney, OwnerObject shopRecoverStamina, int PaidMoney, EventName Success,
               EventName Failed) {
  const auto shop = shopRecoverStamina.Get<ShopRecoverStamina>();
  if (!Assert(shop, "is null, Invalid!")) return Finish();
  shop->UseRecoverStaminaMoney(PaidMoney, While(this, [=, this](const auto&) { Send(Success); }),
                               While(this, [=, this] { Send(Failed); }));
}
ACTION(LIVE_ShopRecoverStamina_GetRecoverExplainString, int Cost, std::string& Result) {
  Result = ShopRecoverStamina::RecoverExplanation(Cost);
}
ACTION(LIVE_ShopRecoverStamina_GetRecoverCompleteString, std::string& format) { format = TextOf("WRD80002040"); }

// ---- room for cards

STAYING_ACTION(LIVE_ShopCardBoxExpansionApi, int NowCardBoxSize, int UseCoin) {
  StartTask(ApiCallManager::Instance()->ShopExpandCardBox(
      NowCardBoxSize, UseCoin, [this](const auto&) { Finish(); }, [this](const std::string&) { Finish(); }));
}
ACTION(LIVE_ShopCardList_GetExpandCardLimitCost, int& cost) {
  cost = MasterCommonUtility::GetNumber(MasterCommonKeyType::card_possession_expansion_cost);
}
ACTION(LIVE_ShopCardBoxGetExplainString, int NeedStoneAmount, std::string& String) {
  String = Format(TextOf("WRD80002037"), NeedStoneAmount);
}
ACTION(LIVE_ShopCardBox_GetExpandCompleteString, std::string& format) { format = TextOf("WRD80002038"); }
}  // namespace Live
