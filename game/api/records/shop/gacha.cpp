#include "game/api/records/shop/gacha.h"

namespace Live::Api {
SimpleResponseGachaLot::SimpleResponseGachaLot(const ResponseGachaLot& answer) {
  if (!answer.LotResultList) return;
  LotResultList = *answer.LotResultList;
  CardStrengthenInfo = answer.CardStrengthenInfo;
  CardSellInfo = answer.CardSellInfo;
  if (!answer.LimitBreakCardNoList || !answer.CardLimitBreakInfoList) return;
  for (const int cardNo : *answer.LimitBreakCardNoList) {
    const size_t at = CardLimitBreakDataList.size();
    CardLimitBreakDataList.push_back({cardNo, {}});
    if (at < answer.CardLimitBreakInfoList->size())
      CardLimitBreakDataList.back().Info = (*answer.CardLimitBreakInfoList)[at];
  }
}
}  // namespace Live::Api
