// The player in marathon events, in which lives earn points.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerMarathonEventInfo {
  int EventId = 0;
  int Point = 0;
  int Stamina = 0;  // how many of the event's own item, which its lives cost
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
  int ResultFlag = 0;  // 0: points are still being counted
  FIELDS(MarathonEventResultStatus, EventId, ResultFlag)
};
}  // namespace Live::Api
