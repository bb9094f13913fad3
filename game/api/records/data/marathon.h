// The player's state in marathon events, where lives earn event points.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerMarathonEventInfo {
  int EventId = 0;
  int Point = 0;
  int Stamina = 0;  // the number of event items, which pay for lives of the event
  int RuleReadState = 0;
  FIELDS(PlayerMarathonEventInfo, EventId, Point, Stamina, RuleReadState)
};
struct MarathonEventRuleInfo {
  int EventId = 0;
  int BeforeRuleState = 0, AfterRuleState = 0;  // EventRuleState
  FIELDS(MarathonEventRuleInfo, EventId, BeforeRuleState, AfterRuleState)
};
struct MarathonEventResultStatus {
  int EventId = 0;
  int ResultFlag = 0;  // 0: the server is still calculating the ranking
  FIELDS(MarathonEventResultStatus, EventId, ResultFlag)
};
}  // namespace Live::Api
