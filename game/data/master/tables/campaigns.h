// Periods in which lives give more or cost less.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// One campaign. The server reports which campaigns are active.
struct MasterCampaign {
  static constexpr std::string_view tableName = "master_campaign";
  int CampaignId = 0;
  int CampaignType = 0;
  int BannerId = 0;
  int CampaignArgument = 0;
  int TargetCondition = 0;  // CampaignTargetCondition
  int TargetMusicId = 0;
  int TargetAttribute = 0;  // CampaignTargetAttribute
  int Day1 = 0, Day2 = 0, Day3 = 0, Day4 = 0, Day5 = 0, Day6 = 0, Day7 = 0;
  int64_t StartTime = 0, EndTime = 0;
  FIELDS(MasterCampaign, CampaignId, CampaignType, BannerId, CampaignArgument, TargetCondition, TargetMusicId,
         TargetAttribute, Day1, Day2, Day3, Day4, Day5, Day6, Day7, StartTime, EndTime)
};

// The happy hours of a group of players. The pattern changes every day and repeats after five days.
struct MasterHourEvent {
  static constexpr std::string_view tableName = "master_hour_event";
  std::string PlayerGroup;  // a name of PlayerGroupType
  // Each is a GroupPatternNum of MasterHourEventPattern.
  int PatternId1 = 0, PatternId2 = 0, PatternId3 = 0, PatternId4 = 0, PatternId5 = 0;
  int64_t StartTime = 0, EndTime = 0;
  FIELDS(MasterHourEvent, PlayerGroup, PatternId1, PatternId2, PatternId3, PatternId4, PatternId5, StartTime, EndTime)
};

// One happy hour of a pattern.
struct MasterHourEventPattern {
  static constexpr std::string_view tableName = "master_hour_event_pattern";
  int HourEventPatternId = 0;
  int GroupPatternNum = 0;
  int StartHour = 0, EndHour = 0;  // hours of the day on the server's clock; the end is excluded
  FIELDS(MasterHourEventPattern, HourEventPatternId, GroupPatternNum, StartHour, EndHour)
};
}  // namespace Live
