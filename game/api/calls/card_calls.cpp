// Endpoints of cards and members.
#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/api/records/card.h"
#include "game/api/records/member.h"
#include "game/api/records/member_note.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
using namespace Api;

// ---- cards

std::vector<PlayerCard> ApiCallManager::GetPlayerCardList(const Ids& cardList,
                                                          const std::vector<PlayerCard>* resource) {
  const std::vector<PlayerCard>& all = resource ? *resource : PlayerDataUtility::GetPlayerCardList();
  std::vector<PlayerCard> cards;
  for (const int no : cardList)
    if (const auto card = std::ranges::find(all, no, &PlayerCard::CardNo); no > 0 && card != all.end())
      cards.push_back(*card);
  return cards;
}

Task ApiCallManager::CardStrengthen(int baseCardNo, Ids materialCardNoList, ItemDataList useItemList,
                                    OnAnswer<ResponseCardStrengthen> finishCallback, OnError errorCallback) {
  RequestCardStrengthen request{baseCardNo, materialCardNoList, {}};
  for (const auto& item : useItemList) request.UseStrengthenItemList.push_back({item->ItemId, item->UseCount});
  return CallTask({request, finishCallback}, errorCallback);
}
Task ApiCallManager::CardEvolve(int baseCardNo, OnAnswer<ResponseCardEvolve> finishCallback, OnError errorCallback) {
  RequestCardEvolve request{baseCardNo, {}};
  if (PlayerDataUtility::FindPlayerCard(baseCardNo))
    for (const auto& material : PlayerDataUtility::FindMasterEvolveMaterialListByCardNo(baseCardNo))
      request.UseEvolveMaterialList.push_back(material ? PlayerEvolveMaterial{material->ItemId, material->UseCount}
                                                       : PlayerEvolveMaterial{});
  co_await CallTask({request, finishCallback}, errorCallback);
}

// ---- members

Task ApiCallManager::MemberFriendship(int characterId, OnAnswer<ResponseMemberFriendship> finishCallback) {
  return CallTask({RequestMemberFriendship{"", characterId}, finishCallback});
}
Task ApiCallManager::MemberNoteList(std::function<void(const Ids&)> finishCallback) {
  return CallTask({RequestMemberNoteList{}, [=](const ResponseMemberNoteList& answer) {
                     if (finishCallback) finishCallback(answer.MemberNoteList.value_or(Ids()));
                   }});
}
}  // namespace Live
