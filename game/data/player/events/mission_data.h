// The player's missions with their progress and their master data.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/api/records/mission.h"
#include "game/data/master/tables/missions.h"

namespace Live {
// Each category has its own table. A mission that is missing there gives an empty row, which has already ended.
const MasterMission& FetchMasterMission(MissionCategory category, int missionId);

struct MissionData {
  Api::PlayerMission PlayerMission;

  const Live::MasterMission& MasterMission() const {
    return FetchMasterMission(MissionCategory(PlayerMission.MissionCategory), PlayerMission.MissionId);
  }
};

struct MissionClearData {  // a mission for the popup that shows cleared missions
  Api::ClearPopupInfo ClearInfo;

  const MasterMission& Master() const {
    return FetchMasterMission(MissionCategory(ClearInfo.MissionCategory), ClearInfo.MissionId);
  }
};
namespace MissionDataUtility {
std::vector<MissionClearData> CreateClearDataList(const std::vector<Api::ClearPopupInfo>& missionClearInfoList);
}  // namespace MissionDataUtility
}  // namespace Live
