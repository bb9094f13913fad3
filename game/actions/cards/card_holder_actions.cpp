// Actions of state machines for the card that the player strengthens, evolves or breaks the limits of.
#include <algorithm>

#include "game/data/master/queries/strengthening.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/card_teller.h"
#include "game/screens/cards/growth/card_data_holder.h"

namespace Live {
// All actions here work on this one holder. The chosen card, the materials and the items stay in
// it between actions, so each action sees what earlier ones left.
static CardDataHolder& Cards() { return *CardDataHolder::Instance(); }

// ---- the card

ACTION(LIVE_CardDataHolder_LoadData) { Cards().HoldData(); }
ACTION(LIVE_CardDataHolder_SetCurrentSelectCardNo, int _cardNo) { Cards().SetCurrentSelectCard(_cardNo); }
ACTION(LIVE_CardDataHolder_GetCurrentSelectCardNo, int& _cardNo) {
  // 0 stands for no chosen card.
  _cardNo = Cards().CurrentSelectCard() ? Cards().CurrentSelectCard()->playerCard.CardNo : 0;
}
namespace {
// One body serves both the current and the last card; the template argument is the accessor that
// it reads. An accessor has to return a reference to an optional, as the card may be missing.
template <const std::optional<CardPair>& (CardDataHolder::*card)() const> class TellHeldCard final : public CardTeller {
  After OnEnter() override {
    // Without a held card nothing is told, so the machine's variables keep their values. The
    // action finishes all the same.
    if (const std::optional<CardPair>& held = (Cards().*card)()) Tell(*held);
    return Finished;
  }
};
using LIVE_CardDataHolder_GetCurrentSelectCardData = TellHeldCard<&CardDataHolder::CurrentSelectCard>;
using LIVE_CardDataHolder_GetLastSelectCardData = TellHeldCard<&CardDataHolder::LastSelectCard>;
REGISTER(LIVE_CardDataHolder_GetCurrentSelectCardData)
REGISTER(LIVE_CardDataHolder_GetLastSelectCardData)
}  // namespace
ACTION(LIVE_CardDataHolder_IsExistLastSelectCard, bool& _isExist) { _isExist = Cards().IsExistLastSelectCard(); }
ACTION(LIVE_CardDataHolder_ClearLastSelectCard) { Cards().ClearLastSelectCard(); }

// ---- cards that are used up

ACTION(LIVE_CardDataHolder_AddMaterialCardNo, int _cardNo) { Cards().materialCardNoList.push_back(_cardNo); }
// Takes out every entry with this number, not just the first. A number that is not in the list
// changes nothing.
ACTION(LIVE_CardDataHolder_RemoveMaterialCardNo, int _cardNo) { std::erase(Cards().materialCardNoList, _cardNo); }
ACTION(LIVE_CardDataHolder_FlipSelectMaterialCardNo, int _cardNo) { Cards().FlipCurrentSelectCardList(_cardNo); }
ACTION(LIVE_CardDataHolder_ClearMaterialCardNo) { Cards().materialCardNoList.clear(); }
ACTION(LIVE_CardDataHolder_GetMaterialCardNoList, std::vector<int>& _cardNoList) {
  _cardNoList = Cards().materialCardNoList;
}
// Whether one is rarer than the usual ones.
ACTION(LIVE_CardDataHolder_GetIsContainRarityInMaterialCardNoList, bool& _contain) {
  // The rarity belongs to the master card, so the numbers are first turned into the player's cards
  // and these into pairs with their master rows. NPlus itself does not count as rare, and an empty
  // list gives false.
  const auto cards = ApiCallManager::GetPlayerCardList(Cards().materialCardNoList);
  _contain = std::ranges::any_of(UnitUtility::CreateCardPairListByPlayerCardList(cards), [](const CardPair& card) {
    return card.masterCard->CardRarity > int(RarityType::NPlus);
  });
}
ACTION(LIVE_CardDataHolder_IsMaxSelectMaterialCardCount, int _maxCount, bool& _isMaxSelect) {
  // A list that is already longer than the maximum also counts as full. With a maximum of 0 even
  // the empty list does.
  _isMaxSelect = int(Cards().materialCardNoList.size()) >= _maxCount;
}
ACTION(LIVE_CardDataHolder_AutoSelectSellMaterialCardNo, int _maxCount, const std::vector<int>& _cardNoList) {
  Cards().AutoSelectSellCard(_maxCount, _cardNoList);
}
ACTION(LIVE_CardDataHolder_AutoSelectStrengthenMaterialCardNo, int _maxCount, bool _includeN, bool _includeR,
       bool _includeEvolve, const std::vector<int>& _cardNoList) {
  // A flag of one bit times 3 is that bit together with the next higher one: 4 becomes 12, which
  // is 4 and 8. This holds only while the evolved bit of a rarity lies directly above its plain
  // bit.
  const int withEvolved = _includeEvolve ? 3 : 1;  // each rarity has two bits
  // Evolved cards widen a chosen rarity but choose none themselves. With both `_includeN` and
  // `_includeR` false the mask is 0, whatever `_includeEvolve` says.
  const int rarities =
      (_includeN ? int(RarityBitFlg::N) * withEvolved : 0) | (_includeR ? int(RarityBitFlg::R) * withEvolved : 0);
  Cards().AutoSelectStrengthenCard(_maxCount, RarityBitFlg(rarities), _cardNoList);
}

// ---- items

ACTION(LIVE_CardDataHolder_AddStrengthenItem, int _itemId) {
  // One piece is added with each call, so choosing three pieces takes three calls.
  Cards().AddCurrentSelectStrengthenItemDataList(_itemId, 1);
}
ACTION(LIVE_CardDataHolder_RemoveStrengthenItem, int _itemId) {
  Cards().RemoveCurrentSelectStrengthenItemDataList(_itemId);
}
ACTION(LIVE_CardDataHolder_ClearStrengthenItem) { Cards().ClearCurrentSelectStrengthenItemDataList(); }
ACTION(LIVE_CardDataHolder_GetStrengthenItemList, std::vector<int>& _itemIdList) {
  // The variable may still hold the ids of an earlier call. After the clearing, an item is listed
  // once if any of it is in use: three pieces of one item give one id.
  _itemIdList.clear();
  for (const auto& item : Cards().StrengthenItemList())
    if (item->UseCount) _itemIdList.push_back(item->ItemId);
}
ACTION(LIVE_CardDataHolder_GetStrengthenItemByList, int _itemId, int& _stackCount, int& _useCount, int& _exp,
       float& _skillUpPercentage, std::string& _name, std::string& _text, RarityType& _rarity) {
  // The item may be missing from the holder, or its row from the master table. In both cases the
  // action returns before the first assignment, so the outputs are never a mixture of two items.
  const auto item = Cards().FindStrengthenItem(_itemId);
  const auto* const row = item ? item->Master<MasterStrengthenItem>() : nullptr;
  if (!row) return;
  _stackCount = item->Count;
  _useCount = item->UseCount;
  _exp = row->BaseExp;
  _skillUpPercentage = float(row->BaseSkillLevelUp);
  _name = row->ItemName();
  _text = row->ItemText();
  _rarity = RarityType(row->StrengthenItemRarity);
}
ACTION(LIVE_CardDataHolder_AutoSelectStrengthenItem, bool _descendingOrder) {
  Cards().AutoSelectStrengthenItem(_descendingOrder);
}
ACTION(LIVE_CardDataHolder_IsMaxSelectMaterialStrengthenItemCount, int _maxCount, bool& _isMaxSelect) {
  _isMaxSelect = Cards().GetCurrentSelectStrengthenItemDataSumCount() >= _maxCount;
}

// ---- the effects of the chosen cards

ACTION(LIVE_CardDataHolder_IsMaxSelectStrengthenLevel, bool& _isMaxSelect) {
  _isMaxSelect = Cards().IsMaxSelectStrengthenLevel();
}
ACTION(LIVE_CardDataHolder_IsMaxSelectStrengthenSkillLevel, bool& _isMaxSelect) {
  _isMaxSelect = Cards().IsMaxSelectStrengthenSkillLevel();
}
ACTION(LIVE_CardDataHolder_IsMaxSelectLimitBreak, bool& _isMaxSelect) {
  _isMaxSelect = Cards().IsMaxSelectLimitBreak();
}
ACTION(LIVE_CardDataHolder_GetTotalStrengthen, int& _exp, int& _skillUpPercentage) {
  _exp = Cards().GetTotalExp();
  _skillUpPercentage = Cards().GetTotalSkillLevelUpByInt();
}
ACTION(LIVE_CardDataHolder_GetTotalLimitBreak, int& _limitBreak) {
  // Each material card counts as one step, whichever card it is: three cards give 3. No upper
  // limit is applied here.
  _limitBreak = int(Cards().materialCardNoList.size());
}
ACTION(LIVE_CardDataHolder_GetSellMoney, int& _money) { _money = Cards().GetSellMoney(); }

// ---- the server's part

STAYING_ACTION(LIVE_CardDataHolder_Sell, EventName _successEvent, EventName _errorEvent) {
  // The action ends by one of two events and not by Finish, so the machine needs a way on for
  // both. The callback copies the event names because it runs after this body has returned. The
  // three actions below work alike.
  Cards().SellCard(this, [=, this](bool isDone) { Send(isDone ? _successEvent : _errorEvent); });
}
STAYING_ACTION(LIVE_CardDataHolder_StrengthenCard, EventName _successEvent, EventName _errorEvent) {
  Cards().StrengthenCard(this, [=, this](bool isDone) { Send(isDone ? _successEvent : _errorEvent); });
}
STAYING_ACTION(LIVE_CardDataHolder_EvolveCard, EventName _successEvent, EventName _errorEvent) {
  Cards().EvolveCard(this, [=, this](bool isDone) { Send(isDone ? _successEvent : _errorEvent); });
}
STAYING_ACTION(LIVE_CardDataHolder_LimitBreak, EventName _successEvent, EventName _errorEvent) {
  Cards().LimitBreakCard(this, [=, this](bool isDone) { Send(isDone ? _successEvent : _errorEvent); });
}

// `skillLevelUp`: whether the card's skill is better than before.
ACTION(LIVE_CardDataHolder_GetLastStrengthenGreatSuccess, bool& _greatSuccess, bool& _skillLevelUp,
       int& _strengthenItemCount) {
  _greatSuccess = Cards().LastStrengthenGreatSuccess();
  // This is also the bound for the index of the next action: with 3 rewards it accepts 0 to 2.
  _strengthenItemCount = int(Cards().RewardItemList().size());
  // The holder's last card is compared with the card of the same number in the player's present
  // list. A held skill level of 2 and a present one of 3 give true, equal levels give false.
  const auto& last = Cards().LastSelectCard();
  // Without a last card, or when the player no longer has it, the pointer is null and the skill
  // counts as not improved.
  const Api::PlayerCard* const now = last ? PlayerDataUtility::FindPlayerCard(last->playerCard.CardNo) : nullptr;
  _skillLevelUp = now && now->SkillLevel > last->playerCard.SkillLevel;
}
ACTION(LIVE_CardDataHolder_GetLastStrengthenGreatSuccessReward, int _index, ItemType& _itemType, int& _itemId,
       std::string& _itemName, int& _itemCount, std::string& _itemCountText) {
  const auto& rewards = Cards().RewardItemList();
  // An index outside the list changes no variable, so a machine that goes through the rewards has
  // to stop at the count and cannot tell the end from the outputs.
  if (_index < 0 || size_t(_index) >= rewards.size()) return;
  const ItemDataSimple& reward = rewards[size_t(_index)];
  _itemType = reward.itemType;
  _itemId = reward.itemId;
  // A full ItemData is made only to get the name and is gone after this line.
  _itemName = ItemData(reward.itemType, reward.itemId, reward.itemCount).SimpleItemName();
  _itemCount = reward.itemCount;
  _itemCountText = ItemUtility::GetItemCountText(reward.itemType, reward.itemCount);
}
ACTION(LIVE_CardDataHolder_GetLastLimitBreakCount, int& _lastLimitBreak) {
  // This is the value of the held card and is not looked up anew in the player's list. Without a
  // last card the variable stays as it was.
  if (const auto& last = Cards().LastSelectCard()) _lastLimitBreak = last->playerCard.LimitBreak;
}
}  // namespace Live
