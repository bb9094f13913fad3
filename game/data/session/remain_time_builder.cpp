#include "game/data/session/remain_time_builder.h"

#include "game/data/session/server_clock.h"
#include "game/data/texts/date_time_extension.h"
#include "game/data/texts/message_manager.h"

namespace Live {
std::string RemainTimeBuilder::CreateRemainTime(int64_t expiredTime) {
  const MessageManager& messages = *MessageManager::Instance();
  if (!expiredTime) return messages.GetRawMessage("WRD80000459");
  const std::string minutes = messages.GetRawMessage("WRD80001141");
  return TimeExtensionEx::GetNormalizedRemainingTime(expiredTime - ServerClock::CurrentTimeNum(),
                                                     messages.GetRawMessage("WRD80001139"),
                                                     messages.GetRawMessage("WRD80001140"), minutes, minutes);
}
}  // namespace Live
