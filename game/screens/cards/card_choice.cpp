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
  local->localData.outGameSettingData._cardSortPriorityData = cardSortKeys[key].first;
  local->localData.outGameSettingData._cardDescendSortData = !isRising;
  local->Save();
}

// The bits of N, R, SR and UR also mean the evolved cards of each, and all of them together mean every card. Those that
// the player has chosen one by one bear a further bit, and mean only themselves.
static constexpr int kNotEvolved = 85, kOneByOne = 256;
static constexpr int BitOf(int rarity) { return 1 << (rarity - 1); }
static OutGameSettingData& Saved() { return LocalDataManager::Instance()->localData.outGameSettingData; }

CardChoice CardChoice::Load() {
  using enum CardEvolveNarrowPriority;
  CardChoice choice = Session<CardChoice>();
  const auto evolving = Saved()._cardEvolveNarrowPriorityData;
  choice.canEvolve = evolving == EnableEvolve;
  choice.hasNewForm = evolving == NonExistEvolveInDictionary;
  choice.rarities.clear();
  int bits = int(Saved()._cardRarityNarrowData);
  if (!(bits & kOneByOne) && evolving != NonEvolve) {
    if (bits == kNotEvolved) return choice;
    bits |= (bits & kNotEvolved) << 1;
  }
  for (int rarity = int(RarityType::N); rarity <= int(RarityType::URPlus); ++rarity)
    if (bits & BitOf(rarity)) choice.rarities.insert(rarity);
  return choice;
}
void CardChoice::Save() const {
  using enum CardEvolveNarrowPriority;
  Session<CardChoice>() = *this;
  int bits = rarities.empty() ? kNotEvolved : kOneByOne;
  for (const int rarity : rarities) bits |= BitOf(rarity);
  OutGameSettingData& saved = Saved();
  saved._cardRarityNarrowData = RarityBitFlg(bits);
  saved._cardEvolveNarrowPriorityData = canEvolve ? EnableEvolve : hasNewForm ? NonExistEvolveInDictionary : NONE;
  LocalDataManager::Instance()->Save();
}
bool CardChoice::Shows(const CardPair& card) const {
  const MasterCard& master = *card.masterCard;
  const auto isAmong = [](const std::set<int>& chosen, int value) { return chosen.empty() || chosen.contains(value); };
  return isAmong(rarities, master.CardRarity) && isAmong(attributes, master.Attribute) &&
         (!canEvolve || PlayerDataUtility::IsEnableEvolveCard(master)) &&
         (!canPractice || card.playerCard.Level < MasterCardBaseUtility::FindMaxLevel(master.CardRarity)) &&
         (!isLocked || card.playerCard.ProtectFlag) &&
         (!hasNewForm || (master.AfterEvolveId && !PlayerDataUtility::IsCardCollect(master.AfterEvolveId)));
}
}  // namespace Live
