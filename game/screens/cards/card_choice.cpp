#include "game/screens/cards/card_choice.h"

#include <algorithm>

#include "game/data/player/player_data_utility.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
CardOrder CardOrder::Load() {
  const OutGameSettingData& saved = LocalDataManager::Instance()->localData.outGameSettingData;
  const auto key =
      std::ranges::find(cardSortKeys, saved._cardSortPriorityData, [](const auto& one) { return one.first; });
  return {key == std::end(cardSortKeys) ? 0 : size_t(key - cardSortKeys), !saved._cardDescendSortData};
}
void CardOrder::Save() const {
  const auto local = LocalDataManager::Instance();
  local->localData.outGameSettingData.Set(&OutGameSettingData::_cardSortPriorityData, cardSortKeys[key].first);
  local->localData.outGameSettingData.Set(&OutGameSettingData::_cardDescendSortData, !isRising);
  local->Save();
}

bool CardChoice::Shows(const CardPair& card) const {
  const MasterCard& master = *card.masterCard;
  const auto isAmong = [](const std::set<int>& chosen, int value) { return chosen.empty() || chosen.contains(value); };
  return (!person || person == master.CharacterId) && isAmong(rarities, master.CardRarity) &&
         isAmong(attributes, master.Attribute) && (!canEvolve || PlayerDataUtility::IsEnableEvolveCard(master)) &&
         (!canPractice || card.playerCard.Level < MasterCardBaseUtility::FindMaxLevel(master.CardRarity)) &&
         (!isLocked || card.playerCard.ProtectFlag) &&
         (!hasNewForm || (master.AfterEvolveId && !PlayerDataUtility::IsCardCollect(master.AfterEvolveId)));
}
}  // namespace Live
