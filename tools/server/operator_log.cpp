#include "tools/server/operator_log.h"

#include <cstdio>
#include <ctime>
#include <mutex>

namespace server {
static std::string Line(int64_t time, std::string_view kind, std::string_view text) {
  const time_t seconds = time;
  tm here;
  char stamp[32];
  std::strftime(stamp, sizeof stamp, "%F %T", ::localtime_r(&seconds, &here));
  return engine::Format("{0} server, {1}: {2}\n", stamp, kind, text);
}

std::string OperatorLog::LinesOf(engine::LogLevel level, std::string_view text, int64_t time) {
  constexpr int kMinute = 60;
  // Lines in a minute, which may be about as many players. Refused calls leave room for what is worse.
  const int most = level == engine::LogLevel::Info ? 100 : 200;
  std::string lines;
  if (const int64_t minute = time / kMinute; minute != minute_) {
    if (leftOut_) lines = Line(time, "warning", engine::Format("{0} lines before this one are left out", leftOut_));
    if (known_.size() > 10'000) known_.clear();
    minute_ = minute;
    lines_ = leftOut_ = 0;
  }
  const auto [at, isNew] = known_.try_emplace(std::string(text), time);
  Known& known = at->second;
  if (!isNew && time < known.printed + kMinute) return ++known.since, lines;
  if (lines_ >= most) {
    if (isNew) known_.erase(at);  // callers can make up any number of them
    return ++leftOut_, lines;
  }
  ++lines_;
  constexpr const char* names[] = {"info", "warning", "error", "assertion"};
  const std::string times = known.since ? engine::Format(" ({0} more times before)", known.since) : "";
  known = {.printed = time};
  return lines + Line(time, names[int(level)], std::string(text) + times);
}

void OperatorLog::Install() {
  engine::logSink = [](engine::LogLevel level, std::string_view text) {
    static std::mutex mutex;
    static OperatorLog log;
    const std::lock_guard lock(mutex);
    std::fputs(log.LinesOf(level, text, std::time(nullptr)).c_str(), stderr);
  };
}
}  // namespace server
