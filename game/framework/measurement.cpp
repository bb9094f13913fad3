/*
 * Keeps named lap timers in one map for the whole program. StartMeasure makes the entry,
 * EndMeasure adds a lap to it, and the getters read it without making one.
 */
#include "game/framework/measurement.h"

#include "engine/developer.h"
#include "engine/log.h"

namespace VX {
static std::map<std::string, Measurement::Timer> timers;
const std::map<std::string, Measurement::Timer>& Measurement::Timers() { return timers; }

// Unknown tags yield an empty timer, so the getters answer 0 and add nothing to the list.
static const Measurement::Timer& Find(const std::string& tag) {
  static const Measurement::Timer none;
  const auto found = timers.find(tag);
  return found == timers.end() ? none : found->second;
}

void Measurement::StartMeasure(const std::string& tag) { timers[tag].start = SteadyTime(); }
void Measurement::EndMeasure(const std::string& tag, bool isLog) {
  // Taken first, so the search in the map is not measured.
  const double now = SteadyTime();
  const auto found = timers.find(tag);
  if (found == timers.end()) return;
  Timer& timer = found->second;
  timer.last = float(now - timer.start);
  timer.total += timer.last;
  // ClearTotalTime sets the count back but keeps the laps: after 3 laps and a clear, the next one
  // replaces laps[0], while laps 1 and 2 stay readable.
  if (size_t(timer.count) < timer.laps.size()) timer.laps[size_t(timer.count)] = timer.last;
  else timer.laps.push_back(timer.last);
  ++timer.count;
  if (isLog) LogInfo("{0} took {1:0.00} s", tag, timer.last);
}

float Measurement::GetLapTime(const std::string& tag, int lapCount) {
  const Timer& timer = Find(tag);
  if (lapCount == 0) return timer.last;
  return lapCount > 0 && size_t(lapCount) < timer.laps.size() ? timer.laps[size_t(lapCount)] : 0;
}
float Measurement::GetTotalTime(const std::string& tag) { return Find(tag).total; }
int Measurement::GetTotalTimeCount(const std::string& tag) { return Find(tag).count; }
void Measurement::ClearTotalTime(const std::string& tag) {
  const auto found = timers.find(tag);
  if (found != timers.end()) found->second.total = 0, found->second.count = 0;
}
}  // namespace VX
