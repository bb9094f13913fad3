// Missions: how far the player is, and what the master data says about them.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/api/records/mission.h"
#include "game/data/master/tables/missions.h"

namespace Live {
// Each category has a table of its own. A mission that is missing there reads as an empty one, whose time is over.
const MasterMission& FetchMasterMission(MissionCategory category, int missionId);

struct MissionData {
  Api::PlayerMission PlayerMission;

  const Live::MasterMission& MasterMission() const {
    return FetchMasterMission(MissionCategory(PlayerMission.MissionCategory), PlayerMission.MissionId);
  }
};

struct MissionClearData {  // for the popup
  Api::ClearPopupInfo ClearInfo;

  const MasterMission& Master() const {
    return FetchMasterMission(MissionCategory(ClearInfo.MissionCategory), ClearInfo.MissionId);
  }
};
namespace MissionDataUtility {
std::vector<MissionClearData> CreateClearDataList(const std::vector<Api::ClearPopupInfo>& missionClearInfoList);
}  // namespace MissionDataUtility
}  // namespace Live
