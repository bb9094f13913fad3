// What the player is asked to do.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// What missions of all kinds have.
struct MasterMission {
  std::string MbMissionTextId, MbMissionTitleId;
  int ClearCondition = 0;  // MissionClearConditions
  int ArgumentNum1 = 0, ArgumentNum2 = 0, ArgumentNum3 = 0;
  int ArgumentId1 = 0, ArgumentId2 = 0;               // a song, where the condition names one
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  int StartTime = 0, EndTime = 0;                     // shown from, until

  std::string MissionText() const { return TextOf(MbMissionTextId); }
  std::string MissionTitle() const { return TextOf(MbMissionTitleId); }
  FIELDS(MasterMission, MbMissionTextId, MbMissionTitleId, ClearCondition, ArgumentNum1, ArgumentNum2, ArgumentNum3,
         ArgumentId1, ArgumentId2, RewardType, RewardId, RewardCount, StartTime, EndTime)
};

// Can be done once.
struct MasterMissionOnly : MasterMission {
  static constexpr std::string_view tableName = "master_mission_only";
  int MissionOnlyId = 0;
  FIELDS_OF(MasterMissionOnly, MasterMission, MissionOnlyId)
};

// Begins anew each day.
struct MasterMissionDaily : MasterMission {
  static constexpr std::string_view tableName = "master_mission_daily";
  int MissionDailyId = 0;
  FIELDS_OF(MasterMissionDaily, MasterMission, MissionDailyId)
};

// Begins anew each week.
struct MasterMissionWeekly : MasterMission {
  static constexpr std::string_view tableName = "master_mission_weekly";
  int MissionWeeklyId = 0;
  FIELDS_OF(MasterMissionWeekly, MasterMission, MissionWeeklyId)
};

// Belongs to an event.
struct MasterMissionEvent : MasterMission {
  static constexpr std::string_view tableName = "master_mission_event";
  int MissionEventId = 0;
  int EventId = 0;
  FIELDS_OF(MasterMissionEvent, MasterMission, MissionEventId, EventId)
};
}  // namespace Live
