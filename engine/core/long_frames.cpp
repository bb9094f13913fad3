#include "engine/core/long_frames.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <vector>

#include "engine/core/core.h"
#include "engine/fields.h"
#include "engine/program.h"

namespace engine {
namespace {
constexpr double kLong = 1.0 / 30, kNamed = 0.001;  // seconds; shorter parts are not named
constexpr size_t kMostNamed = 8;

struct Sum {
  std::string name;
  double all, busy;
  int count;
};
std::vector<Sum> sums;
FramePart* whole = nullptr;
double begunToWait = 0, waited = 0;  // seconds in which this thread has slept

// A busy machine also lets a thread wait for a core, which says nothing about the program.
double WaitedForCore() {
  static const int file = ::open("/proc/thread-self/schedstat", O_RDONLY | O_CLOEXEC);
  char text[64] = {};
  double busy = 0, waited = 0;
  if (::pread(file, text, sizeof text - 1, 0) > 0) std::sscanf(text, "%lf %lf", &busy, &waited);
  return waited * 1e-9;
}

struct Summary {
  int frames = 0, longOnes = 0;
  float half = 0, longest = 0;  // milliseconds; half of the frames take less, which shows how fast the machine is now
  FIELDS(Summary, frames, longOnes, half, longest)
} summary;
std::array<int, 1000> counts;  // of frames, by tenths of a millisecond
}  // namespace

FramePart::Times FramePart::Times::Now() {
  timespec busy = {};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &busy);
  return {SteadyTime(), double(busy.tv_sec) + double(busy.tv_nsec) * 1e-9};
}
void FramePart::Enter() {
  around_ = std::exchange(innermost, this);
  begun_ = Times::Now();
}
void FramePart::End() {
  const Times all = Times::Now() - begun_;
  LongFrames::Add(*this, all - inside_);
  around_->inside_ += all;
  innermost = around_;
}

void LongFrames::Watch() {
  whole = new FramePart("the frame");
  FramePart::innermost = whole;
}
void LongFrames::Begin() {
  if (!whole) return;
  sums.clear();
  whole->inside_ = {};
  whole->begun_ = FramePart::Times::Now();
  begunToWait = WaitedForCore();
  waited = 0;
}
void LongFrames::Draw() {
  if (!whole) return;
  const FramePart::Times world = FramePart::Times::Now() - whole->begun_;
  waited = std::max(0.0, world.all - world.busy - (WaitedForCore() - begunToWait));
}

void LongFrames::Add(const FramePart& part, const FramePart::Times& own) {
  if (own.all < kNamed) return;
  std::string name = part.Describe();
  const auto same = std::ranges::find(sums, name, &Sum::name);
  if (same == sums.end()) sums.push_back({std::move(name), own.all, own.busy, 1});
  else same->all += own.all, same->busy += own.busy, ++same->count;
}

void LongFrames::End() {
  if (!whole) return;
  const FramePart::Times frame = FramePart::Times::Now() - whole->begun_;
  const auto inMilliseconds = [](double seconds) { return seconds * 1000; };
  const double cost = frame.busy + waited;
  ++summary.frames;
  ++counts[std::min(size_t(inMilliseconds(cost) * 10), counts.size() - 1)];
  summary.longest = std::max(summary.longest, float(inMilliseconds(cost)));
  if (cost <= kLong) return;
  ++summary.longOnes;
  Add(*whole, frame - whole->inside_);
  std::ranges::sort(sums, std::greater(), &Sum::all);
  std::string line = Format("frame {0} at {1:0.00} s took {2:0} ms, {3:0} of them at work", Now.frame, Now.time,
                            inMilliseconds(cost), inMilliseconds(frame.busy));
  for (size_t i = 0; i < std::min(sums.size(), kMostNamed); ++i) {
    const auto& [name, all, busy, count] = sums[i];
    line += Format("\n  {0:0.0} ({1:0.0}) {2}", inMilliseconds(all), inMilliseconds(busy), name);
    if (count > 1) line += Format(", {0} times", count);
  }
  WriteLog(LogLevel::Info, line);
}

void LongFrames::Report() {
  if (!whole) return;
  size_t tenths = 0;
  for (int less = counts[0]; less < summary.frames / 2; less += counts[tenths]) ++tenths;
  summary.half = float(tenths + 1) / 10;
  Program::Report("frameTimes", summary);
}
}  // namespace engine
