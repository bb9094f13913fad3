#include "tools/server/operator_log.h"

#include <gtest/gtest.h>

namespace server {
TEST(ServerLog, TellsWhenAndHowOften) {
  ::setenv("TZ", "UTC", 1);
  ::tzset();
  OperatorLog log;
  const auto lines = [&](const std::string& text, int64_t time) {
    return log.LinesOf(engine::LogLevel::Error, text, time);
  };
  EXPECT_EQ(lines("the disk is full", 1000), "1970-01-01 00:16:40 server, error: the disk is full\n");
  for (int i = 1; i < 60; ++i) EXPECT_EQ(lines("the disk is full", 1000 + i), "");
  EXPECT_EQ(lines("something else", 1059), "1970-01-01 00:17:39 server, error: something else\n");
  EXPECT_EQ(lines("the disk is full", 1060),
            "1970-01-01 00:17:40 server, error: the disk is full (59 more times before)\n");

  for (int i = 0; i < 150; ++i)
    EXPECT_EQ(log.LinesOf(engine::LogLevel::Info, "a call of " + std::to_string(i), 2000).empty(), i >= 100);
  for (int i = 0; i < 150; ++i) EXPECT_EQ(lines(std::to_string(i), 2000).empty(), i >= 100);
  EXPECT_EQ(lines("the next minute", 2060),
            "1970-01-01 00:34:20 server, warning: 100 lines before this one are left out\n"
            "1970-01-01 00:34:20 server, error: the next minute\n");
}
}  // namespace server
