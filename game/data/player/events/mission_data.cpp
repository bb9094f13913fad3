#include "game/data/player/events/mission_data.h"

#include "game/data/master/queries/items.h"

namespace Live {
const MasterMission& FetchMasterMission(MissionCategory category, int missionId) {
  static const MasterMission none;
  const auto orNone = [](const MasterMission* row) -> const MasterMission& { return row ? *row : none; };
  switch (category) {
    case MissionCategory::Only: return orNone(MasterMissionOnlyUtility::FetchOne(missionId));
    case MissionCategory::Daily: return orNone(MasterMissionDailyUtility::FetchOne(missionId));
    case MissionCategory::Weekly: return orNone(MasterMissionWeeklyUtility::FetchOne(missionId));
    case MissionCategory::Event: return orNone(MasterMissionEventUtility::FetchOne(missionId));
  }
  return none;
}

std::vector<MissionClearData> MissionDataUtility::CreateClearDataList(
    const std::vector<Api::ClearPopupInfo>& missionClearInfoList) {
  std::vector<MissionClearData> cleared;
  for (const Api::ClearPopupInfo& info : missionClearInfoList)
    if (info.MissionId > 0) cleared.push_back({info});
  return cleared;
}
}  // namespace Live
