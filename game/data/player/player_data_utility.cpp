#include "game/data/player/player_data_utility.h"

#include <algorithm>

#include "game/data/master/queries/cards.h"
#include "game/data/session/data_manager.h"

namespace Live {
template <class Record>
static const Record* Find(const std::vector<Record>& all, int Record::*key, int value, std::string_view missing) {
  const auto found = std::ranges::find(all, value, key);
  return Assert(found != all.end(), missing, value) ? &*found : nullptr;
}
const Api::PlayerCard* PlayerDataUtility::FindPlayerCard(int cardNo) {
  return Find(DataManager::Instance()->PlayerData.CardList, &Api::PlayerCard::CardNo, cardNo,
              "Card no is not exist in player card list.(id:{0})");
}
const Api::PlayerUnit* PlayerDataUtility::FindUnit(int unitNo) {
  return Find(DataManager::Instance()->PlayerData.UnitList, &Api::PlayerUnit::UnitNo, unitNo,
              "unit no is invalid (id = {0})");
}

std::vector<int> UnitUtility::SortSubCardNoList(const Api::PlayerUnit& unit, AttributeType musicAttribute) {
  std::vector<std::pair<int, int>> strengths;  // each with its card
  for (const Api::PlayerCard& card : DataManager::Instance()->PlayerData.CardList) {
    if (std::ranges::find(unit.MainCardNoList, card.CardNo) != unit.MainCardNoList.end()) continue;
    const MasterCard* const master = MasterCardUtility::FetchMasterCard(card.CardId);
    if (!master) continue;
    const auto values = MasterCardUtility::CardParameter(master, card.Level, false, card.LimitBreak, musicAttribute);
    strengths.emplace_back(values[size_t(CardParameterType::All)], card.CardNo);
  }
  std::ranges::stable_sort(strengths, std::greater(), &std::pair<int, int>::first);
  std::vector<int> numbers(PlayerDataUtility::SubCardNoListLength);
  for (size_t i = 0; i < std::min(numbers.size(), strengths.size()); ++i) numbers[i] = strengths[i].second;
  return numbers;
}
}  // namespace Live
