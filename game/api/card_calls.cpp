// Endpoints of cards and members.
#include "game/api/api_call_manager.h"
#include "game/api/records/card.h"
#include "game/api/records/member.h"
#include "game/api/records/member_note.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
using namespace Api;

// ---- cards

std::vector<PlayerCard> ApiCallManager::GetPlayerCardList(const Ids& cardList) {
  std::vector<PlayerCard> cards;
  for (const int no : cardList)
    if (no > 0)
      if (const PlayerCard* card = PlayerDataUtility::FindPlayerCard(no)) cards.push_back(*card);
  return cards;
}

Task ApiCallManager::CardStrengthen(int baseCardNo, Ids materialCardNoList, ItemDataList useItemList,
                                    OnAnswer<ResponseCardStrengthen> finishCallback) {
  RequestCardStrengthen request{baseCardNo, materialCardNoList, {}};
  for (const auto& item : useItemList) request.UseStrengthenItemList.push_back({item->ItemId, item->UseCount});
  return CallTask({request, finishCallback});
}
Task ApiCallManager::CardUpdateUnit(std::vector<PlayerUnit> updateUnitList,
                                    OnAnswer<ResponseCardUpdateUnit> finishCallback, OnError errorCallback) {
  return CallTask({RequestCardUpdateUnit{updateUnitList}, finishCallback}, errorCallback);
}
Task ApiCallManager::CardSetFavoriteUnit(int favoriteUnitNo, OnAnswer<ResponseCardSetFavoriteUnit> finishCallback) {
  return CallTask({RequestCardSetFavoriteUnit{favoriteUnitNo}, finishCallback});
}
Task ApiCallManager::CardSell(Ids sellCardNoList, OnAnswer<ResponseCardSell> finishCallback) {
  return CallTask({RequestCardSell{sellCardNoList}, finishCallback});
}
Task ApiCallManager::CardEvolve(int baseCardNo, OnAnswer<ResponseCardEvolve> finishCallback) {
  RequestCardEvolve request{baseCardNo, {}};
  if (PlayerDataUtility::FindPlayerCard(baseCardNo))
    for (const auto& material : PlayerDataUtility::FindMasterEvolveMaterialListByCardNo(baseCardNo))
      request.UseEvolveMaterialList.push_back(material ? PlayerEvolveMaterial{material->ItemId, material->UseCount}
                                                       : PlayerEvolveMaterial{});
  co_await CallTask({request, finishCallback});
}
Task ApiCallManager::CardLimitBreak(int baseCardNo, Ids materialCardNoList,
                                    OnAnswer<ResponseCardLimitBreak> finishCallback) {
  return CallTask({RequestCardLimitBreak{baseCardNo, materialCardNoList}, finishCallback});
}
Task ApiCallManager::CardProtect(Ids protectCardNoList, Ids unprotectCardNoList,
                                 OnAnswer<ResponseCardProtect> finishCallback) {
  return CallTask({RequestCardProtect{protectCardNoList, unprotectCardNoList}, finishCallback});
}
Task ApiCallManager::CardCollection(OnAnswer<ResponseCardCollection> finishCallback) {
  return CallTask({RequestCardCollection{}, finishCallback});
}

// ---- members

Task ApiCallManager::MemberCharacter(int playerId, int characterId, int targetCharacterId,
                                     OnAnswer<ResponseMemberCharacter> complete) {
  return CallTask({RequestMemberCharacter{playerId, characterId, targetCharacterId}, complete});
}
Task ApiCallManager::MemberFun(int characterId) { return CallTask({RequestMemberFun{characterId}, nullptr}); }
Task ApiCallManager::MemberList(int playerId, int characterId, OnAnswer<ResponseMemberList> finishCallback) {
  return CallTask({RequestMemberList{playerId, characterId}, finishCallback});
}
Task ApiCallManager::MemberCostume(int characterId, OnAnswer<ResponseMemberCostume> finishCallback) {
  return CallTask({RequestMemberCostume{characterId}, finishCallback});
}
Task ApiCallManager::MemberCloset(OnAnswer<ResponseMemberCloset> callBack) {
  return CallTask({RequestMemberCloset{}, callBack});
}
Task ApiCallManager::MemberWear(int characterId, int costumeId, OnAnswer<ResponseMemberWear> callBack) {
  return CallTask({RequestMemberWear{characterId, costumeId}, callBack});
}
Task ApiCallManager::MemberPresent(int characterId, int costumeId, OnAnswer<ResponseMemberPresent> callBack,
                                   OnError errorCallback) {
  return CallTask({RequestMemberPresent{characterId, costumeId}, callBack}, errorCallback);
}
Task ApiCallManager::MemberCostumeTrade(int itemId, int costumeId, OnAnswer<ResponseMemberCostumeTrade> callBack) {
  return CallTask({RequestMemberCostumeTrade{itemId, costumeId}, callBack});
}
Task ApiCallManager::MemberFriendship(int characterId, OnAnswer<ResponseMemberFriendship> finishCallback) {
  return CallTask({RequestMemberFriendship{"", characterId}, finishCallback});
}
Task ApiCallManager::MemberNoteList(std::function<void(const Ids&)> finishCallback) {
  return CallTask({RequestMemberNoteList{}, [=](const ResponseMemberNoteList& answer) {
                     if (finishCallback) finishCallback(answer.MemberNoteList.value_or(Ids()));
                   }});
}
}  // namespace Live
