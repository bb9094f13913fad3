// What runs for a time: gachas and campaigns.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct GachaSchedule {
  int GachaId = 0;
  int GachaType = 0;
  int Priority = 0;  // of the Friend gachas only the highest is shown, of the Rare ones too
  int SRFlag = 0;
  int LayoutGroupId = 0;
  int OnceDiscountFlag = 0;  // has a discounted draw; PlayerGachaDiscount tells whether it is open
  int ScheduleDisplayFlag = 0;
  std::vector<std::string> AppealCardIdList;  // card ids in digits
  int64_t StartTime = 0, EndTime = 0;
  std::string MbGachaTopDetailId, MbGachaInformationId;  // messages
  FIELDS(GachaSchedule, GachaId, GachaType, Priority, SRFlag, LayoutGroupId, OnceDiscountFlag, ScheduleDisplayFlag,
         AppealCardIdList, StartTime, EndTime, MbGachaTopDetailId, MbGachaInformationId)
};
struct PlayerGachaDiscount {
  int GachaId = 0;
  int TodayExecuteFlag = 0;  // the discounted draw can be made today
  FIELDS(PlayerGachaDiscount, GachaId, TodayExecuteFlag)
};

struct CampaignSchedule {
  int CampaignId = 0;
  int CampaignType = 0;
  int TargetCondition = 0;  // CampaignTargetCondition
  int TargetMusicId = 0;    // the one song, if the condition says so
  int TargetAttribute = 0;  // CampaignTargetAttribute
  int64_t StartTime = 0, EndTime = 0;
  FIELDS(CampaignSchedule, CampaignId, CampaignType, TargetCondition, TargetMusicId, TargetAttribute, StartTime,
         EndTime)
};
}  // namespace Live::Api
