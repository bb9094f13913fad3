#include "game/timeline/timeline_data.h"

#include <cmath>
#include <cstdlib>
#include <limits>

#include "engine/frame.h"
#include "engine/log.h"
#include "engine/program.h"
#include "engine/world.h"
#include "game/timeline/target.h"

namespace Pavorine {
REGISTER(TimelineMeta)
REGISTER(TimelineData)

Ref<TimelineData> TimelineData::Global() {
  const std::vector<Ref<TimelineData>> all = World::FindAll<TimelineData>();
  for (const Ref<TimelineData>& timeline : all)
    if (timeline->isGlobal) return timeline;
  if (all.empty()) LogError("No TimelineData in scene");
  return all.empty() ? nullptr : all.front();
}

const std::vector<Ref<PVTakeData>>& TimelineData::Takes() {
  if (std::exchange(hasTakes_, true)) return takes_;
  if (meta) Copy(meta->Object(), Object());
  for (const Ref<PVTakeData>& take : Object()->GetAllBelow<PVTakeData>(Search::All)) {
    if (take->Object()->GetAbove<TimelineData>() != this) continue;
    take->root = Object();
    takes_.push_back(take);
  }
  return takes_;
}
Ref<PVTakeData> TimelineData::FindTake(std::string_view name) {
  for (const Ref<PVTakeData>& take : Takes())
    if (take && take->Object()->name == name) return take;
  LogError("Take not found: {0}", name);
  return nullptr;
}

// ---- where a time is in the rounds

static constexpr double noise = 1e-6;  // of the clock, in seconds; a round does not begin later because of it

double TimelineData::End() const { return rounds_ < 0 ? std::numeric_limits<double>::infinity() : length_ * rounds_; }
int TimelineData::RoundOf(double time) const {
  if (length_ <= 0) return 0;
  const double round = std::floor((time + noise) / length_);
  return int(rounds_ < 0 ? round : std::min(round, rounds_ - 1.0));
}
Moment TimelineData::MomentAt(double time, int round) const {
  const LoopType mode = playing_->loopMode;
  const bool isBack = round % 2 && (mode == LoopType::Yoyo || mode == LoopType::YoyoInverse);
  const double in = time - round * length_;
  return {.frame = float(1 + ((isBack ? length_ - in : in) - wait_) * playing_->frameRate),
          .frameRate = playing_->frameRate,
          .round = mode == LoopType::Incremental ? round : 0,
          .isEaseMirrored = isBack && mode == LoopType::YoyoInverse};
}

// ---- playing

void TimelineData::PlayAtTime(std::string_view name, float seconds, bool loop) {
  const Ref<PVTakeData> take = FindTake(name);
  if (!take || take == playing_) return;
  if (const Ref<PVTakeData> before = playing_) {
    Stop();
    before->Each(&PVTrack::PlaySwitch);
  }
  playing_ = take;
  isPaused_ = isReversed_ = false;
  isFresh_ = true;
  length_ = take->Length();
  wait_ = take->Wait();
  shownRound_ = -1;
  const bool isEndless = take->numLoop < 0 && take->loopBackToFrame < 1;
  rounds_ = loop || isEndless ? -1 : std::max(1, take->numLoop);
  shown_ = std::min(double(seconds), End());
  Anchor(shown_);
  take->Each(&PVTrack::PlayStart, MomentAt(shown_, RoundOf(shown_)));
  take->Each(&PVTrack::SetAnimScale, scale_);
  Show(shown_);
}
void TimelineData::PlayAtFrame(std::string_view name, float frame, bool loop) {
  if (const Ref<PVTakeData> take = FindTake(name)) PlayAtTime(name, frame / float(take->frameRate), loop);
}
Task TimelineData::PlayWait(std::string take) {
  Play(take);
  co_await Until([this] { return !IsPlaying(); });
}

void TimelineData::Anchor(double time) {
  anchor_ = time;
  since_ = Now.time;
}
double TimelineData::RunningTime() const {
  if (!playing_ || isPaused_) return playing_ ? anchor_ : 0;
  const double passed = (Now.time - since_) * scale_;
  return std::clamp(anchor_ + (isReversed_ ? -passed : passed), 0.0, End());
}

void TimelineData::Pause() {
  if (!IsPlaying()) return;
  Anchor(RunningTime());
  isPaused_ = true;
  playing_->Each(&PVTrack::Pause);
}
void TimelineData::Resume() {
  if (!IsPaused()) return;
  Anchor(anchor_);
  isPaused_ = false;
  playing_->Each(&PVTrack::Resume);
}
void TimelineData::Stop() {
  if (!playing_) return;
  playing_->Each(&PVTrack::Stop);
  last_ = std::exchange(playing_, nullptr);
}
void TimelineData::GotoFrame(float frame) {
  if (!playing_) return LogWarning("No take playing...");
  shown_ = std::clamp(double(frame) / playing_->frameRate, 0.0, End());
  isFresh_ = true;
  Anchor(shown_);
  playing_->Each(&PVTrack::PlayStart, MomentAt(shown_, RoundOf(shown_)));
  Show(shown_);
}
void TimelineData::SetReversed(bool reversed) {
  Anchor(RunningTime());
  isReversed_ = reversed;
}
void TimelineData::SetAnimScale(float scale) {
  if (scale == scale_) return;
  Anchor(RunningTime());
  scale_ = scale;
  if (playing_) playing_->Each(&PVTrack::SetAnimScale, scale);
}
std::vector<Ref<GameObject>> TimelineData::GenerateMissingTargets() {
  std::vector<Ref<GameObject>> made;
  for (const Ref<PVTakeData>& take : Takes()) {
    for (const Ref<PVTrack>& track : take->Tracks())
      if (!track->target)
        for (const Ref<GameObject>& object : PVUtil::CreateTarget(Object(), track->targetPath)) made.push_back(object);
    take->Changed();
  }
  return made;
}
void TimelineData::PreviewFrame(std::string_view name, float frame) {
  if (const Ref<PVTakeData> take = FindTake(name)) take->PreviewFrame(frame);
}

void TimelineData::Show(double time) {
  const int round = RoundOf(time);
  playing_->Play(MomentAt(time, round), std::exchange(shownRound_, round) != round);
}

// Calls what lies between the shown time and the new one, round by round, and shows the new one.
void TimelineData::MoveTo(double time) {
  const bool isBack = time < shown_;
  const int first = RoundOf(shown_), last = RoundOf(time);
  const Ref<PVTakeData> take = playing_;
  const bool turns = take->loopMode == LoopType::Yoyo || take->loopMode == LoopType::YoyoInverse;
  const double from = std::exchange(shown_, time);
  for (int round = first;; round += isBack ? -1 : 1) {
    const double start = round * length_, end = start + length_;
    const double enter = round == first ? from : isBack ? end : start;
    const double leave = round == last ? time : isBack ? start : end;
    const Passage passage{MomentAt(enter, round).frame, MomentAt(leave, round).frame,
                          round == first ? isFresh_ : !turns};
    isFresh_ = false;
    take->Each(&PVTrack::Pass, passage);
    if (round == last || !take || playing_ != take || shown_ != time) break;  // a call may have led elsewhere
  }
  if (take && playing_ == take && shown_ == time) Show(time);
}

void TimelineData::Step() {
  if (!IsPlaying()) return;
  const double time = RunningTime();
  MoveTo(time);
  if (!IsPlaying() || shown_ != time) return;
  if (isReversed_ ? time < noise : time > End() - noise) Complete();
}
void TimelineData::Complete() {
  const Ref<PVTakeData> take = playing_;
  Stop();
  TakeComplete(*take);
  if (take && !playing_ && take->loopBackToFrame >= 0) PlayAtFrame(take->Object()->name, float(take->loopBackToFrame));
}

void TimelineData::Start() {
  hasStarted_ = true;
  if (!playing_ && !playOnStart.empty()) Play(playOnStart);
  if (const auto moment = Program::Option("moment"); moment && playing_) {
    GotoFrame(float(std::atof(moment->c_str())) * float(playing_->frameRate));
    Pause();
  }
}
void TimelineData::Update() {
  if (updateType == UpdateType::Update) Step();
}
void TimelineData::LateUpdate() {
  if (updateType == UpdateType::LateUpdate) Step();
}
void TimelineData::OnEnable() {
  if (!hasStarted_ || !playOnEnable) return;
  if (playing_) Resume();
  else if (!playOnStart.empty()) Play(playOnStart);
}
void TimelineData::OnDisable() {
  if (onDisableAction == DisableAction::Pause) Pause();
  if (onDisableAction == DisableAction::Stop) Stop();
}
}  // namespace Pavorine
