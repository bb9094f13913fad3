#include "game/screens/member/member_data_holder.h"

#include "engine/machine.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/screens/idols.h"

namespace Live {
void MemberDataHolder::UpdateData() {
  allHasCharacterDataList.clear();
  for (const auto& character : PlayerDataUtility::GetCharacterDataList())
    if (const MasterCharacter* const row = character.Master()) allHasCharacterDataList.push_back(row);
}

// ---- actions of state machines

static MemberDataHolder& Members() { return *MemberDataHolder::Instance(); }

ACTION(LIVE_MemberDataHolder_LoadData, EventName loadComplete) { Send(loadComplete); }  // they are always there
ACTION(LIVE_MemberDataHolder_UpdateData) { Members().UpdateData(); }

using IdolList = std::vector<std::shared_ptr<MasterCharacter>>;

static std::vector<int> IdsOf(const IdolList& idols) {
  std::vector<int> ids;
  for (const auto& idol : idols)
    if (idol) ids.push_back(idol->CharacterId);
  return ids;
}
static IdolList OfTeam(int teamId) {
  IdolList idols;
  for (const MasterCharacter* const idol : Members().allHasCharacterDataList)
    if (!teamId || idol->TeamId == teamId) idols.push_back(std::make_shared<MasterCharacter>(*idol));
  return idols;
}
// Of one team, or of all without its id.
ACTION(LIVE_MemberDataHolder_GetHasCharacterIdList, int _teamId, std::vector<int>& _idList, int& _count) {
  _idList = IdsOf(OfTeam(_teamId));
  _count = int(_idList.size());
}
// The same as rows.
ACTION(LIVE_MemberDataHolder_GetHasCharacterDataList, int _teamId, IdolList& _charaDataList, int& _count) {
  _charaDataList = OfTeam(_teamId);
  _count = int(_charaDataList.size());
}
ACTION(LIVE_MemberDataHolder_GetCharacterIdListByDataList, const IdolList& _charaDataList, std::vector<int>& _idList) {
  _idList = IdsOf(_charaDataList);
}
// Leaves the rows as they are, for they are in their order already.
ACTION(LIVE_MemberDataHolder_SortAndFilterCharacterDataList, [[maybe_unused]] const IdolList& _charaDataList) {}

// The one whose pages open next.
ACTION(LIVE_MemberDataHolder_SetSelectedCharacterId, int setCharacterId, int setScrollDataIndex) {
  Session<ShownIdol>().id = setCharacterId;
  Members().SelectedScrollDataIndex = setScrollDataIndex;
}
ACTION(LIVE_MemberDataHolder_GetSelectedCharacterId, int& getCharacterId, bool& isExistScrollDataIndex,
       int& getScrollDataIndex) {
  getCharacterId = Session<ShownIdol>().id;
  isExistScrollDataIndex = Members().SelectedScrollDataIndex.has_value();
  getScrollDataIndex = Members().SelectedScrollDataIndex.value_or(0);
}
}  // namespace Live
