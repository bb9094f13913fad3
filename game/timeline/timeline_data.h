// Plays takes, see take.h. Their objects stand below that of the timeline.
#pragma once

#include "engine/event.h"
#include "game/timeline/take.h"

namespace Pavorine {
// Takes that several timelines share. It is the root of a template, with the takes below it. Their tracks name their
// objects with targetPath, and each timeline moves its own ones.
class TimelineMeta : public Component {
  FIELDS_OF(TimelineMeta, Component)
};

class TimelineData : public Component {
  FIELDS_OF(TimelineData, Component, playOnStart, meta, playOnEnable, isGlobal, onDisableAction, updateType)

 public:
  enum class DisableAction { None, Pause, Stop };
  enum class UpdateType { Update, LateUpdate };
  std::string playOnStart;    // the name of a take
  Ref<TimelineMeta> meta;     // "@stages/boats": takes from another document
  bool playOnEnable = false;  // shown again, it goes on, or begins anew
  bool isGlobal = false;      // the one that Global() returns
  DisableAction onDisableAction = DisableAction::Pause;
  UpdateType updateType = UpdateType::Update;
  Event<PVTakeData&> TakeComplete;                             // called at the end of a take, after its last round
  Event<PVTakeData&, const struct PVTriggerKey&> TakeTrigger;  // for what its author wants to tell the game

  static Ref<TimelineData> Global();
  const std::vector<Ref<PVTakeData>>& Takes();
  Ref<PVTakeData> GetCurrentTake() { return Takes().empty() ? nullptr : Takes().front(); }
  Ref<PVTakeData> FindTake(std::string_view name);

  // Does nothing if the take plays already. `loop`: until it is stopped, whatever its numLoop says.
  void Play(std::string_view take, bool loop = false) { PlayAtTime(take, 0, loop); }
  void PlayAtTime(std::string_view take, float seconds, bool loop = false);
  void PlayAtFrame(std::string_view take, float frame, bool loop = false);
  Task PlayWait(std::string take);  // until it has ended
  void Pause();
  void Resume();
  void Stop();
  void GotoFrame(float frame);  // calls and sounds on the way there are left out
  void Reverse() { SetReversed(!isReversed_); }
  void SetReversed(bool reversed);
  void SetAnimScale(float scale);  // a factor for the speed
  float AnimScale() const { return scale_; }
  void PreviewFrame(std::string_view take, float frame);  // shows it without playing
  std::vector<Ref<GameObject>> GenerateMissingTargets();  // makes objects for tracks whose targetPath finds none

  Ref<PVTakeData> Playing() const { return playing_; }
  Ref<PVTakeData> LastPlayed() const { return last_; }
  bool IsPlaying() const { return playing_ && !isPaused_; }
  bool IsPaused() const { return playing_ && isPaused_; }
  bool IsReversed() const { return isReversed_; }
  double RunningTime() const;  // seconds since the start, of all rounds

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Step();
  void MoveTo(double time);
  void Show(double time);
  void Anchor(double time);
  void Complete();
  double End() const;
  int RoundOf(double time) const;
  Moment MomentAt(double time, int round) const;

  std::vector<Ref<PVTakeData>> takes_;
  Ref<PVTakeData> playing_, last_;
  bool hasStarted_ = false, hasTakes_ = false, isPaused_ = false, isReversed_ = false, isFresh_ = false;
  int rounds_ = 1;                // -1: endless
  int shownRound_ = -1;           // -1: none yet
  double length_ = 0, wait_ = 0;  // of a round, and before its first frame
  float scale_ = 1;
  double shown_ = 0;               // the time that is shown
  double anchor_ = 0, since_ = 0;  // the time at a moment of the game, from which the later ones are counted
};
}  // namespace Pavorine
