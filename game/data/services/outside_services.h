// Services that other companies run for phones: one counts installations, the other brings players the news of the
// game's makers. This system has neither. What they would be told is logged, without the keys; a build for phones calls
// them here.
#pragma once

#include <string_view>

namespace Live {
namespace InstallTracker {
void Start(int appId, std::string_view appKey, int playerId);
void SendEvent(int eventId);
}  // namespace InstallTracker

namespace PushNotification {
struct Keys {
  std::string_view application, client, sender;
};
void Start(const Keys& keys, bool useAnalytics);
}  // namespace PushNotification
}  // namespace Live
