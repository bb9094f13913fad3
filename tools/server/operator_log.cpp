#include "tools/server/operator_log.h"

#include <cstdio>
#include <ctime>
#include <mutex>

namespace server {
std::string OperatorLog::LineOf(engine::LogLevel level, std::string_view text, int64_t time) {
  constexpr int64_t kMinute = 60;
  constexpr size_t kMost = 10'000;
  if (known_.size() >= kMost) known_.clear();
  const auto [at, isNew] = known_.try_emplace(std::string(text), time);
  Known& known = at->second;
  if (!isNew && time < known.printed + kMinute) return ++known.since, "";
  const std::string times = known.since ? engine::Format(" ({0} more times before)", known.since) : "";
  known = {.printed = time};
  constexpr const char* names[] = {"info", "warning", "error", "assertion"};
  const time_t seconds = time;
  tm here;
  char stamp[32];
  std::strftime(stamp, sizeof stamp, "%F %T", ::localtime_r(&seconds, &here));
  return engine::Format("{0} server, {1}: {2}{3}\n", stamp, names[int(level)], text, times);
}

void OperatorLog::Install() {
  engine::logSink = [](engine::LogLevel level, std::string_view text) {
    static std::mutex mutex;
    static OperatorLog log;
    const std::lock_guard lock(mutex);
    std::fputs(log.LineOf(level, text, std::time(nullptr)).c_str(), stderr);
  };
}
}  // namespace server
