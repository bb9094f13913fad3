// The player's stamina: the server's last figure, and what has recovered since. Remaining times are formatted with
// "{0:HH:mm:ss}".
#pragma once

#include "engine/date.h"

namespace Live {
struct Stamina {
  static int StaminaRecoverCycleSec();  // seconds for one point
  static int PlayerStamina();
  static engine::Date RemainingStaminaRecoverTime();
  static engine::Date RemainingNextStaminaRecoverTime();
  // The time at which the stamina is full, on the clock of the device, for notifications. 1970 when it is unknown.
  static engine::Date StaminaAllRecoverLocalTime();
};
}  // namespace Live
