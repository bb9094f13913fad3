#include "game/devtools/log_keeper.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <utility>

namespace Live {
namespace {
constexpr size_t kept = 200;
std::mutex mutex;                                                       // any thread may write to the log
std::deque<LogKeeper::Line>& lines = *new std::deque<LogKeeper::Line>;  // also while the program ends
std::atomic<int> warnings = 0;
void (*sink)(LogLevel level, std::string_view text) = nullptr;  // the one before

void Keep(LogLevel level, std::string_view text) {
  warnings += level == LogLevel::Warning;
  {
    const std::lock_guard lock(mutex);
    if (!lines.empty() && lines.back().text == text) ++lines.back().count;
    else lines.push_back({level, std::string(text)});
    if (lines.size() > kept) lines.pop_front();
  }
  (sink ? sink : PrintLog)(level, text);
}
}  // namespace

void LogKeeper::Begin() {
  if (logSink != Keep) sink = std::exchange(logSink, Keep);
}
void LogKeeper::End() {
  if (logSink == Keep) logSink = sink;
}
std::vector<LogKeeper::Line> LogKeeper::Lines() {
  const std::lock_guard lock(mutex);
  return {lines.begin(), lines.end()};
}
void LogKeeper::Clear() {
  const std::lock_guard lock(mutex);
  lines.clear();
}
int LogKeeper::Warnings() { return warnings; }
int LogKeeper::Errors() { return LoggedErrors(); }
}  // namespace Live
