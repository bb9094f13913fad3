#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "game/devtools/preview_server.h"
#include "game/devtools/preview_timeline.h"

namespace Live {
// Sends the parts one after the other, and returns the answer.
static std::string Tell(const PreviewServer& server, const std::vector<std::string>& parts) {
  const int connection = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(uint16_t(server.Port()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  for (const std::string& part : parts) {
    send(connection, part.data(), part.size(), MSG_NOSIGNAL);
    if (parts.size() > 1) std::this_thread::sleep_for(std::chrono::milliseconds(30));
  }
  char answer[100];
  const ssize_t size = recv(connection, answer, sizeof answer, 0);
  close(connection);
  return size > 0 ? std::string(answer, size_t(size)) : "";
}

TEST(PreviewServer, HearsWholeMessagesOnly) {
  PreviewServer server(0);
  ASSERT_GT(server.Port(), 0);
  server.elapsedTime = 12.25f;
  EXPECT_EQ(Tell(server, {R"({"message": "LINK_TIME"})"}), "12.25");
  EXPECT_EQ(Tell(server, {R"({"message": "TOOL_STOP", "ti)", R"(me": 3, "jsonData": "}\"{"})"}), "STOPED");
  for (const char* wrong : {"POST / HTTP/1.1\r\n\r\n{\"message\": \"TOOL_PLAY\"}", R"({"message": "FORMAT"})", "}",
                            R"({"message": "SEL_MUSIC", "musicId": "dance"})", R"({"message": TOOL_PLAY})",
                            R"({"message": "TOOL_PLAY", "time": -1})", R"({"message": "FORMATION", "formation": 6})"})
    EXPECT_EQ(Tell(server, {wrong}), "") << wrong;
  EXPECT_EQ(Tell(server, {R"({"message": "SEL_MUSIC", "musicId": "dance_002"})"}), "");

  const std::vector<ToolMessage> messages = server.Take();  // stored before the last connection ended
  ASSERT_EQ(messages.size(), 2u);
  EXPECT_EQ(messages[0].time, 3);
  EXPECT_EQ(messages[0].jsonData, "}\"{");
  EXPECT_EQ(messages[1].DanceId(), 2);
}

struct Confetti {
  int confettiType = 0;
  FIELDS(Confetti, confettiType)
};
TEST(PreviewTimeline, TakesThePlaceOfTheSong) {
  const char* const text = R"({"bpm": 120, "track": [
    {"trackType": "LiveEvent", "key": [{"frame": 60, "keyType": 23, "confettiType": 2}]},
    {"trackType": "Facial", "key": [{"frame": 30, "facialType": 301, "facialPresetIndex": 9, "gazeObjectName": "Lamp"}]},
    {"trackType": "LipSync", "key": [{"frame": 30, "pronunciation": "000_Large_Smile_a"}]}]})";
  Staging staging;
  staging.events.resize(3);
  staging.facials.resize(2);
  staging.facials[0].TargetPosition = 2;
  staging.facials[1].TargetPosition = 4;
  ASSERT_TRUE(ToolDataConverter::Replace(staging, text, 2));

  ASSERT_EQ(staging.events.size(), 1u);
  EXPECT_EQ(staging.events[0].EventType, EventType::Confetti);
  EXPECT_EQ(staging.events[0].ElapsedTime, 1);
  EXPECT_EQ(staging.events[0].As<Confetti>().confettiType, 2);
  ASSERT_EQ(staging.facials.size(), 2u);  // that of the other dancer stays
  EXPECT_EQ(staging.facials[1].TargetPosition, 2);
  EXPECT_EQ(staging.facials[1].FacialPresetIndex, 9);
  EXPECT_EQ(staging.facials[1].GazeObjectName, "Lamp");
  ASSERT_EQ(staging.lipSyncs.size(), 1u);
  EXPECT_EQ(staging.lipSyncs[0].LipSyncType, "000_Large_Smile_a");
  EXPECT_FALSE(ToolDataConverter::Replace(staging, "{", 1));
}
}  // namespace Live
