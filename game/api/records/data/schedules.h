// Gachas and campaigns, which are open for a limited time.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct GachaSchedule {
  int GachaId = 0;
  int GachaType = 0;
  int Priority = 0;  // only the Friend gacha and the Rare gacha with the highest priority are shown
  int SRFlag = 0;
  int LayoutGroupId = 0;
  int OnceDiscountFlag = 0;  // 1: the gacha has a daily discounted draw; see PlayerGachaDiscount
  int ScheduleDisplayFlag = 0;
  std::vector<std::string> AppealCardIdList;  // CardIds as strings
  int64_t StartTime = 0, EndTime = 0;
  std::string MbGachaTopDetailId, MbGachaInformationId;  // ids of messages
  FIELDS(GachaSchedule, GachaId, GachaType, Priority, SRFlag, LayoutGroupId, OnceDiscountFlag, ScheduleDisplayFlag,
         AppealCardIdList, StartTime, EndTime, MbGachaTopDetailId, MbGachaInformationId)
};
struct PlayerGachaDiscount {
  int GachaId = 0;
  int TodayExecuteFlag = 0;  // 1: the discounted draw is still available today
  FIELDS(PlayerGachaDiscount, GachaId, TodayExecuteFlag)
};

struct CampaignSchedule {
  int CampaignId = 0;
  int CampaignType = 0;
  int TargetCondition = 0;  // CampaignTargetCondition
  int TargetMusicId = 0;    // the song for the condition OnlySpecificMusic
  int TargetAttribute = 0;  // CampaignTargetAttribute
  int64_t StartTime = 0, EndTime = 0;
  FIELDS(CampaignSchedule, CampaignId, CampaignType, TargetCondition, TargetMusicId, TargetAttribute, StartTime,
         EndTime)
};
}  // namespace Live::Api
