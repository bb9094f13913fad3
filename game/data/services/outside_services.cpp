#include "game/data/services/outside_services.h"

#include "engine/log.h"

namespace Live {
using engine::LogInfo;

void InstallTracker::Start(int appId, std::string_view /*appKey*/, int playerId) {
  LogInfo("install tracker: app {0} of player {1} starts", appId, playerId);
}
void InstallTracker::SendEvent(int eventId) { LogInfo("install tracker: event {0}", eventId); }

void PushNotification::Start(const Keys& keys, bool useAnalytics) {
  LogInfo("push notifications: on for sender {0}{1}", keys.sender, useAnalytics ? ", with analytics" : "");
}
}  // namespace Live
