#include "game/data/services/outside_services.h"

#include <gtest/gtest.h>

#include "engine/log.h"

namespace Live {
TEST(OutsideServices, TheLogTellsWhatTheyWouldBeToldButNoKeys) {
  static std::string log;
  const auto print = std::exchange(engine::logSink, [](engine::LogLevel, std::string_view text) { log += text; });
  const bool wasLogging = std::exchange(engine::logging, true);
  InstallTracker::Start(12, "tracker-key", 34);
  InstallTracker::SendEvent(56);
  PushNotification::Start({.application = "application-key", .client = "client-key", .sender = "78"}, true);
  engine::logging = wasLogging;
  engine::logSink = print;
  for (const char* const told : {"12", "34", "56", "78"}) EXPECT_NE(log.find(told), log.npos) << told;
  EXPECT_EQ(log.find("-key"), log.npos) << log;
}
}  // namespace Live
