// The tables of missions.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// What missions count. The game leads to where it is done; the server counts it.
enum class MissionClearConditions {
  Login = 1,
  TargetMusicCount,  // plays of a song
  Live,
  RandomMusic,  // a song that the server draws
  TargetMusicScore,
  Combo,
  Strengthen,
  Guest,
  CostumeChange,
  Attribute,
  Cheer,
  ChangeUnit,
  NoteSpeed,
  FullCombo,
  Evolve,
  LimitBreak,
  CardLevel,
  ReadMainStory,
  ReadCharacterStory,
  FriendCount,
  FriendshipLevel,
  CollectWords,
  TakePhoto,
  PlayerLevel,
  EventMusic,
  EventPoint,
  ReadEventStory,
  TargetUnitWithTargetMusic,
  Hard = 31,
  Expert,
  ProgressDaily = 100,  // all others of the day or of the week
  ProgressWeekly,
  // Those that only titles count:
  Scout = 200,
  FullSong,    // a full combo; different songs count
  FullExpert,  // a full combo on the hardest chart
  OneKind,     // five cards of one attribute
  Morning,
  Night,
  Wardrobe,
};

// The common fields of all missions.
struct MasterMission {
  std::string MbMissionTextId, MbMissionTitleId;
  int ClearCondition = 0;  // MissionClearConditions
  int ArgumentNum1 = 0, ArgumentNum2 = 0, ArgumentNum3 = 0;
  int ArgumentId1 = 0, ArgumentId2 = 0;               // the song, if the condition needs one
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  int64_t StartTime = 0, EndTime = 0;                 // when it is shown

  std::string MissionText() const { return TextOf(MbMissionTextId); }
  std::string MissionTitle() const { return TextOf(MbMissionTitleId); }
  FIELDS(MasterMission, MbMissionTextId, MbMissionTitleId, ClearCondition, ArgumentNum1, ArgumentNum2, ArgumentNum3,
         ArgumentId1, ArgumentId2, RewardType, RewardId, RewardCount, StartTime, EndTime)
};

// A mission that can be completed once.
struct MasterMissionOnly : MasterMission {
  static constexpr std::string_view tableName = "master_mission_only";
  int MissionOnlyId = 0;
  FIELDS_OF(MasterMissionOnly, MasterMission, MissionOnlyId)
};

// A mission that restarts every day.
struct MasterMissionDaily : MasterMission {
  static constexpr std::string_view tableName = "master_mission_daily";
  int MissionDailyId = 0;
  FIELDS_OF(MasterMissionDaily, MasterMission, MissionDailyId)
};

// A mission that restarts every week.
struct MasterMissionWeekly : MasterMission {
  static constexpr std::string_view tableName = "master_mission_weekly";
  int MissionWeeklyId = 0;
  FIELDS_OF(MasterMissionWeekly, MasterMission, MissionWeeklyId)
};

// A mission of an event.
struct MasterMissionEvent : MasterMission {
  static constexpr std::string_view tableName = "master_mission_event";
  int MissionEventId = 0;
  int EventId = 0;
  FIELDS_OF(MasterMissionEvent, MasterMission, MissionEventId, EventId)
};
}  // namespace Live
