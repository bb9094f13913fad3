// Hears what a timeline editor on the same machine wants to see. Only programs of this machine reach it, and only while
// the scene that owns it is open. Each connection brings one message as JSON:
//
//   {"message": "TOOL_PLAY", "time": 41.5, "jsonData": "{\"bpm\": 120, \"track\": [...]}"}
//
// The answer is a short text, or nothing. TOOL_PLAY and TOOL_STOP are one switch: either stops a preview that plays,
// and starts one that stands still.
#pragma once

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
struct ToolMessage {
  std::string message;   // the command
  std::string jsonData;  // a timeline, see preview_timeline.h
  float time = 0;        // seconds in the song
  std::string musicId;   // has the number of a dance in its characters 6 to 8
  int formation = 1;     // formation position to which faces and mouths of the next timeline belong
  bool isNotLoadLipsync = false;
  FIELDS(ToolMessage, message, jsonData, time, musicId, formation, isNotLoadLipsync)

  int DanceId() const;  // 0: musicId has none
  bool IsSound() const;
};

class PreviewServer {
 public:
  static constexpr int PORT = 60001;
  static constexpr size_t longest = 16 << 20;  // bytes of a message

  explicit PreviewServer(int port = PORT);  // 0: any free one
  ~PreviewServer();
  PreviewServer(const PreviewServer&) = delete;
  int Port() const { return port_; }  // 0 if the port is taken, which the log says

  std::vector<ToolMessage> Take();    // since the last call
  std::atomic<float> elapsedTime{0};  // seconds in the song, the answer to LINK_TIME

 private:
  void Listen();
  void Serve(int connection);
  bool Wait(int socket, double seconds) const;  // until something has arrived
  int socket_ = -1, port_ = 0;
  std::atomic<bool> isOver_ = false;
  std::mutex mutex_;
  std::vector<ToolMessage> messages_;
  std::thread thread_;
};
}  // namespace Live
