// The server's log, for whoever runs it: each line has its time. A line that comes again waits for a minute, and then
// tells how often it has come. So no fault fills the log, and none that lasts disappears from it.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "engine/log.h"

namespace server {
class OperatorLog {
 public:
  // What to print now; may be empty.
  std::string LinesOf(engine::LogLevel level, std::string_view text, int64_t time);
  static void Install();  // for all lines of this program

 private:
  struct Known {
    int64_t printed;
    int since = 0;  // how often it has come since then
  };
  std::unordered_map<std::string, Known> known_;
  int64_t minute_ = 0;
  int lines_ = 0, leftOut_ = 0;  // of this minute
};
}  // namespace server
