// Actions of state machines for missions.
#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/missions/mission_popups.h"
#include "game/ui/then.h"

namespace Live {
// After a refusal the missions are as they were last known.
STAYING_ACTION(LIVE_Mission_UpdateMissionList, EventName completeEvent) {
  StartTask(Then(ApiCallManager::Instance()->MissionUpdateList(nullptr), [=, this] { Send(completeEvent); }));
}

// The categories that the player has looked at are no longer new. The machine does not wait for the server.
ACTION(LIVE_Mission_GetBrowseTabCategorys, OwnerObject missionControllerObject,
       std::vector<int>& getBrowseTabCategorys) {
  getBrowseTabCategorys.clear();
  for (const MissionCategory category : missionControllerObject.Get<MissionController>()->BrowsedTabCategorys())
    getBrowseTabCategorys.push_back(int(category));
}
ACTION(LIVE_Mission_CheckNewFlag, const std::vector<int>& browseTabCategorys, EventName completeEvent) {
  std::set<MissionCategory> seen;
  for (const int category : browseTabCategorys) seen.insert(MissionCategory(category));
  const Ref<ApiCallManager> server = ApiCallManager::Instance();
  server->StartApiCall(server->MissionCheckNewFlag(seen, nullptr));
  Send(completeEvent);
}

// ---- missions that were cleared, and of which the player has not been told yet

ACTION(LIVE_Mission_ExistsClearInfo, bool& isExists) { isExists = !Player().MissionClearPopupInfoList.empty(); }
ACTION(LIVE_Mission_DeleteClearInfo) { Player().MissionClearPopupInfoList.clear(); }
// With an event the machine waits until the player has read it.
STAYING_ACTION(LIVE_Mission_ConfirmClearInfo, EventName finishEvent) {
  if (!finishEvent) {
    GameManager::Instance()->StartTask(MissionUtility::ConfirmMissionClearInfo());
    return Finish();
  }
  StartTask(Then(MissionUtility::ConfirmMissionClearInfo(), [=, this] { Send(finishEvent); }));
}
}  // namespace Live
