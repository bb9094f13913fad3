// What machines do with the idols of whom the screens of members tell.
#include "engine/machine.h"
#include "game/screens/holders/member_data_holder.h"

namespace Live {
static MemberDataHolder& Members() { return *MemberDataHolder::Instance(); }

ACTION(LIVE_MemberDataHolder_LoadData, EventName loadComplete) { Send(loadComplete); }  // they are always there
ACTION(LIVE_MemberDataHolder_UpdateData) { Members().UpdateData(); }
// Of one team, or of all without its id.
ACTION(LIVE_MemberDataHolder_GetHasCharacterIdList, int _teamId, std::vector<int>& _idList, int& _count) {
  _idList.clear();
  for (const MasterCharacter* const character : Members().allHasCharacterDataList)
    if (!_teamId || character->TeamId == _teamId) _idList.push_back(character->CharacterId);
  _count = int(_idList.size());
}
ACTION(LIVE_MemberDataHolder_SetSelectedCharacterId, int setCharacterId, int setScrollDataIndex) {
  Members().SelectedCharacterId = setCharacterId;
  Members().SelectedScrollDataIndex = setScrollDataIndex;
}
ACTION(LIVE_MemberDataHolder_GetSelectedCharacterId, int& getCharacterId, bool& isExistScrollDataIndex,
       int& getScrollDataIndex) {
  getCharacterId = Members().SelectedCharacterId;
  isExistScrollDataIndex = Members().SelectedScrollDataIndex.has_value();
  getScrollDataIndex = Members().SelectedScrollDataIndex.value_or(0);
}
}  // namespace Live
