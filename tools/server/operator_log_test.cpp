#include "tools/server/operator_log.h"

#include <gtest/gtest.h>

namespace server {
TEST(ServerLog, TellsWhenAndHowOften) {
  OperatorLog log;
  const auto line = [&](const char* text, int64_t time) {
    const std::string all = log.LineOf(engine::LogLevel::Error, text, time);
    return all.empty() ? "" : all.substr(all.find("server"));
  };
  EXPECT_EQ(line("the disk is full", 1000), "server, error: the disk is full\n");
  for (int i = 1; i < 60; ++i) EXPECT_EQ(line("the disk is full", 1000 + i), "");
  EXPECT_EQ(line("something else", 1059), "server, error: something else\n");
  EXPECT_EQ(line("the disk is full", 1060), "server, error: the disk is full (59 more times before)\n");
}
}  // namespace server
