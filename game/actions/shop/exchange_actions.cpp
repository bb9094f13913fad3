// Actions of state machines for the exchange shop.
#include "engine/assets.h"
#include "engine/button.h"
#include "engine/image.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/items.h"
#include "game/screens/shop/exchange_data_holder.h"
#include "game/ui/core_logic.h"
#include "game/ui/then.h"

namespace Live {
static Ref<ExchangeDataholder> Shop(const OwnerObject& holder) { return holder.Get<ExchangeDataholder>(); }
static ExchangeData* OfferAt(const OwnerObject& holder, int index) {
  std::vector<ExchangeData>& offers = Shop(holder)->DataList();
  return index >= 0 && size_t(index) < offers.size() ? &offers[size_t(index)] : nullptr;
}

// ---- the list

STAYING_ACTION(LIVE_ExchangeDataHolderActions_RefreshDataList, OwnerObject DataHolder) {
  StartTask(Then(Shop(DataHolder)->RefreshDataList(), [this] { Finish(); }));
}
ACTION(LIVE_ExchangeDataHolderActions_ClearApiCache, OwnerObject DataHolder) { Shop(DataHolder)->ClearApiCache(); }
ACTION(LIVE_ExchangeDataHolderActions_GetNowDatas, OwnerObject DataHolder,
       std::vector<std::shared_ptr<ExchangeData>>& DataArray, int& DataCount) {
  DataArray.clear();
  for (const ExchangeData& offer : Shop(DataHolder)->DataList())
    DataArray.push_back(std::make_shared<ExchangeData>(offer));
  DataCount = int(DataArray.size());
}
ACTION(LIVE_ExchangeDataHolderActions_RefreshScrollView, OwnerObject DataHolder) {
  VX::CoreLogic::BroadcastEventToTarget(Shop(DataHolder)->scrollViewFsm, "Reflesh");
}
STAYING_ACTION(LIVE_ExchangeDataHolderActions_RefreshScrollViewAwait, OwnerObject DataHolder) {
  Shop(DataHolder)->ListFilled.Add(this, [this] { Finish(); });
  VX::CoreLogic::BroadcastEventToTarget(Shop(DataHolder)->scrollViewFsm, "Reflesh");
}
ACTION(LIVE_ExchangeDataHolderActions_RefreshScrollViewComplete, OwnerObject DataHolder) {
  Shop(DataHolder)->ListFilled();
}

// ---- the tab

ACTION(LIVE_ExchangeDataHolderActions_SetExchangeMode, [[maybe_unused]] OwnerObject DataHolder,
       ExchangeMode ExchangeMode) {
  Choose<ExchangeTab>(ExchangeMode);
}
ACTION(LIVE_ExchangeDataHolderActions_SetDefaultExchangeMode, OwnerObject DataHolder, ExchangeMode ExchangeMode) {
  Shop(DataHolder)->defaultExchangeMode = ExchangeMode;
}
ACTION(LIVE_ExchangeDataHolderActions_GetExchangeMode, OwnerObject DataHolder, ExchangeMode& ExchangeMode) {
  ExchangeMode = Shop(DataHolder)->exchangeMode();
}
// The tab that news or another screen lead to. Without one the variable stays as it is.
ACTION(LIVE_ExchangeDataHolderActions_GetDataManagerExchangeMode, ExchangeMode& ExchangeMode) {
  if (const auto& lead = Session<ExchangeTab>().lead) ExchangeMode = lead->value;
}
ACTION(LIVE_ExchangeDataHolderActions_ResetExchangeMode) { Session<ExchangeTab>().lead.reset(); }
ACTION(LIVE_ExchangeDataHolderActions_SetExchangeTab, OwnerObject DataHolder, Ref<GameObject> Tab_Card,
       Ref<GameObject> Tab_Ticket, Ref<GameObject> Tab_Item) {
  const Ref<GameObject> tabs[] = {nullptr, Tab_Card, Tab_Ticket, Tab_Item};
  if (const Ref<GameObject>& tab = tabs[size_t(Shop(DataHolder)->exchangeMode())]) tab->Get<Toggle>()->SetOn(true);
}

// ---- an offer

namespace {
class OfferTeller : public Action {
  FIELDS_OF(OfferTeller, Action, DataHolder, ExchangeCount, ExpireTime, FeatureExchangeCount, Stock, PlayerItemCount,
            PlayerRewardCount, ME_MasterExchangeId, ME_EndTime, ME_StartTime, ME_ExchangeItemId, ME_ExchangeItemCount,
            ME_ExchangeItemType, ME_ExchangeLimit, ExchangeLimitType, ME_ExchangeRewardCount, ME_ExchangeRewardId,
            ME_ExchangeRewardType, ME_LimitType, destItem_ItemDescription, destItem_ItemName, destItem_SimpleName,
            srcItem_ItemDescription, srcItem_ItemName, srcItem_SimpleName)

 protected:
  After Tell(const ExchangeData* offer) const {
    if (!Assert(offer, "data is none. Invalid!")) return Finished;
    const MasterExchange& master = *offer->masterExchange;
    ExchangeCount = offer->ExchangeCount;
    ExpireTime = offer->ExpireTime;
    FeatureExchangeCount = offer->FeatureExchangeCount;
    Stock = offer->Stock();
    PlayerItemCount = offer->Held();
    PlayerRewardCount = ItemUtility::GetPlayerItem(offer->Reward().itemType, offer->Reward().itemId).Count;
    ME_MasterExchangeId = master.MasterExchangeId;
    ME_EndTime = master.EndTime;
    ME_StartTime = master.StartTime;
    ME_ExchangeItemId = master.ExchangeItemId;
    ME_ExchangeItemCount = master.ExchangeItemCount;
    ME_ExchangeItemType = master.ExchangeItemType;
    ME_ExchangeLimit = master.ExchangeLimit;
    ME_ExchangeRewardCount = master.ExchangeRewardCount;
    ME_ExchangeRewardId = master.ExchangeRewardId;
    ME_ExchangeRewardType = master.ExchangeRewardType;
    ME_LimitType = master.LimitType;
    ExchangeLimitType = Live::ExchangeLimitType(master.LimitType);
    const auto tell = [](const ItemDataSimple& what, auto& description, auto& name, auto& simpleName) {
      const ItemData item(what.itemType, what.itemId, what.itemCount);
      description = item.ItemDescription();
      name = item.ItemName();
      simpleName = item.SimpleItemName();
    };
    tell(offer->Reward(), destItem_ItemDescription, destItem_ItemName, destItem_SimpleName);
    tell(offer->Price(), srcItem_ItemDescription, srcItem_ItemName, srcItem_SimpleName);
    return Finished;
  }
  OwnerObject DataHolder;

 private:
  Out<int> ExchangeCount;
  Out<int64_t> ExpireTime;
  Out<int> FeatureExchangeCount, Stock, PlayerItemCount, PlayerRewardCount, ME_MasterExchangeId;
  Out<int64_t> ME_EndTime, ME_StartTime;
  Out<int> ME_ExchangeItemId, ME_ExchangeItemCount, ME_ExchangeItemType, ME_ExchangeLimit, ME_ExchangeRewardCount;
  Out<int> ME_ExchangeRewardId, ME_ExchangeRewardType, ME_LimitType;
  Out<Live::ExchangeLimitType> ExchangeLimitType;
  Out<std::string> destItem_ItemDescription, destItem_ItemName, destItem_SimpleName;
  Out<std::string> srcItem_ItemDescription, srcItem_ItemName, srcItem_SimpleName;
};
class LIVE_ExchangeDataHolderActions_GetDataByIndex final : public OfferTeller {
  FIELDS_OF(LIVE_ExchangeDataHolderActions_GetDataByIndex, OfferTeller, DataIndex)
  In<int> DataIndex;
  After OnEnter() override { return Tell(OfferAt(DataHolder, *DataIndex)); }
};
REGISTER(LIVE_ExchangeDataHolderActions_GetDataByIndex)
class LIVE_ExchangeDataHolderActions_GetSelectedData final : public OfferTeller {
  After OnEnter() override {
    const auto& selected = Shop(DataHolder)->selectedData;
    return Tell(selected ? &*selected : nullptr);
  }
};
REGISTER(LIVE_ExchangeDataHolderActions_GetSelectedData)
}  // namespace

ACTION(LIVE_ExchangeDataHolderActions_SetMemorySpriteNameFromId, int cardId, int& rarity, int& attribute,
       int& characterId, Ref<GameObject> raritySpriteObj, Ref<GameObject> attributeSpriteObj) {
  const MasterCard* const card = MasterCardUtility::FetchMasterCard(cardId);
  if (!card) return;
  rarity = card->CardRarity;
  attribute = card->Attribute;
  characterId = card->CharacterId;
  if (raritySpriteObj) raritySpriteObj->Get<Image>()->sprite = RarityBadge(card->CardRarity);
  if (attributeSpriteObj) attributeSpriteObj->Get<Image>()->sprite = AttributeSign(card->Attribute);
}
ACTION(LIVE_ExchangeDataHolderActions_GetResetTimingString, ExchangeLimitType LimitType, std::string& TimingString) {
  TimingString = ExchangeUtility::GetResetTimingString(LimitType);
}

// ---- how often the player plans to exchange it: never more than he can pay, and than there are

ACTION(LIVE_ExchangeDataHolderActions_AddFeatureExchangeCountByIndex, OwnerObject DataHolder, int DataIndex,
       int AddCount, int& SetCount) {
  ExchangeData* const offer = OfferAt(DataHolder, DataIndex);
  if (offer) SetCount = Shop(DataHolder)->Plan(*offer, offer->FeatureExchangeCount + AddCount);
}
ACTION(LIVE_ExchangeDataHolderActions_SetFeatureExchangeCountByIndex, OwnerObject DataHolder, int DataIndex,
       int& SetCount) {
  ExchangeData* const offer = OfferAt(DataHolder, DataIndex);
  if (offer) SetCount = Shop(DataHolder)->Plan(*offer, SetCount);
}
ACTION(LIVE_ExchangeDataHolderActions_SetFeatureExchangeCountToSelectedData, OwnerObject DataHolder, int SetCount) {
  const Ref<ExchangeDataholder> shop = Shop(DataHolder);
  if (shop->selectedData) shop->Plan(*shop->selectedData, SetCount);
}
ACTION(LIVE_ExchangeDataHolderActions_OpenExchangePop, OwnerObject DataHolder, int DataIndex) {
  Shop(DataHolder)->OpenExchangePop(DataIndex);
}
ACTION(LIVE_ExchangeDataHolderActions_OpenReceivedPop, OwnerObject DataHolder) { Shop(DataHolder)->OpenReceivedPop(); }
// Nothing was received if the server has refused, which a dialog tells the player.
STAYING_ACTION(LIVE_ExchangeDataHolderActions_Exchange, OwnerObject DataHolder, EventName FinishEvent) {
  StartTask(Then(Shop(DataHolder)->Exchange(), [=, this] { Send(FinishEvent); }));
}
}  // namespace Live
