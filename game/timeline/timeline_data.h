// Plays takes, see take.h. Their objects stand below that of the timeline.
#pragma once

#include <variant>

#include "engine/event.h"
#include "engine/json.h"
#include "engine/tween.h"
#include "game/timeline/take.h"

namespace Pavorine {
// Takes that several timelines share. It is the root of a template, with the takes below it. Their tracks name their
// objects with targetPath, and each timeline moves its own ones.
class TimelineMeta : public Component {
  FIELDS_OF(TimelineMeta, Component)
};

// What a passed key tells: the values of its author, or the record that a live gets.
struct PVTriggerData {
  std::string valueString;
  int valueInt = 0;
  float valueFloat = 0;
  Json record;
};

class TimelineData : public Component {
  FIELDS_OF(TimelineData, Component, playOnStart, meta, sequenceLoadAll, sequenceKillWhenDone, playOnEnable, isGlobal,
            onDisableAction, updateType)

 public:
  enum class DisableAction { None, Pause, Stop };  // None: it plays on
  // All frames have the same length and nothing scales their time, so the last two are Update.
  enum class UpdateType { Update, LateUpdate, FixedUpdate, TimeScaleIndependentUpdate };
  std::string playOnStart;            // the name of a take
  Ref<TimelineMeta> meta;             // "@stages/boats": takes from another document, in place of its own
  bool sequenceLoadAll = true;        // prepares all takes at the start, and not each before it plays
  bool sequenceKillWhenDone = false;  // a take that has ended does not begin again, and is prepared anew
  bool playOnEnable = false;          // shown again, it goes on, or begins anew
  bool isGlobal = false;              // the one that Global() returns
  DisableAction onDisableAction = DisableAction::Pause;
  UpdateType updateType = UpdateType::Update;
  Event<PVTakeData&> TakeComplete;  // called at the end of a take, after its last round
  Event<PVTakeData&, const PVKey&, const PVTriggerData&> TakeTrigger;

  static Ref<TimelineData> Global();
  using Which = std::variant<int, std::string>;  // a take by its index or its name
  std::vector<Ref<PVTakeData>> Takes();
  Ref<PVTakeData> GetCurrentTake();  // the first one, whichever plays
  Ref<PVTakeData> FindTake(const Which& take);
  int GetTakeIndex(std::string_view name);  // -1: there is none
  bool TakeExists(std::string_view name) { return GetTakeIndex(name) >= 0; }

  // Does nothing if the take plays already. `loop`: until it is stopped, whatever its numLoop says.
  void Play(const Which& take, bool loop = false) { PlayAtTime(take, 0, loop); }
  void PlayDefault(bool loop = false);
  void PlayAtTime(const Which& take, float seconds, bool loop = false);
  void PlayAtFrame(const Which& take, float frame, bool loop = false);
  Task PlayWait(Which take);  // until it has ended
  void Pause();
  void Resume();
  void Stop();                  // and shows its beginning
  void GotoFrame(float frame);  // of the calls on the way there, each track makes only the last one
  void Reverse() { SetReversed(!isReversed_); }
  void SetReversed(bool reversed);
  // A factor for the speed. It is 1 again when the component is disabled, but the take that plays keeps its speed.
  void SetAnimScale(float scale);
  float AnimScale() const { return scale_; }
  void PreviewFrame(const Which& take, float frame);  // shows it without playing
  void PreviewTime(const Which& take, float seconds);

  Ref<PVTakeData> Playing() const { return playing_; }
  Ref<PVTakeData> LastPlayed() const { return last_; }
  bool IsPlaying() const { return playing_ && !isPaused_; }
  bool IsPaused() const { return playing_ && isPaused_; }
  bool IsReversed() const { return playing_ && isReversed_; }
  double RunningTime() const;  // seconds since the start, of all rounds
  float TotalTime() const;     // seconds that the author has planned for the take that plays

  std::vector<std::string> GetMissingTargets();  // the paths that find no object
  // Makes objects at these paths, with the components that the tracks need, and returns them.
  std::vector<Ref<GameObject>> GenerateMissingTargets(const std::vector<std::string>& missingPaths);
  void MaintainTakes();  // after objects have got other names or places, or the takes are to be shared
  // Tells the listeners of the timeline above a track that a key has been passed.
  static void Trigger(const PVTrack& track, const PVKey& key, const PVTriggerData& data);

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { End(); }

 private:
  void Begin(const Ref<PVTakeData>& take, double seconds, bool loop);
  void GoOnFrom(double time);
  void Step();
  void StepUnseen();
  bool MoveTo(double time, bool isJump = false);
  void Show(double time);
  void Anchor(double time);
  void End();
  void Complete();
  double Length() const;
  int RoundOf(double time) const;
  Moment MomentAt(double time, int round) const;

  Ref<GameObject> shared_;        // the copy of the takes of...
  Ref<TimelineMeta> sharedMeta_;  // this one
  Ref<PVTakeData> playing_, last_;
  int course_ = 0;  // the number of the present Course
  bool hasStarted_ = false, isPaused_ = false, isReversed_ = false;
  bool isFresh_ = false;    // the shown moment has not called anything yet
  bool isSought_ = false;   // during a pause, so sounds have to begin anew
  bool isUpdated_ = false;  // by the world; otherwise `clock_` moves it on
  Tween clock_;
  int rounds_ = 1;                 // -1: endless
  int shownRound_ = -1;            // -1: none yet
  double length_ = 0, wait_ = 0;   // of a round, and before its first frame
  float scale_ = 1, speed_ = 1;    // for the next take, and of the one that plays
  double shown_ = 0;               // the time that is shown
  double anchor_ = 0, since_ = 0;  // the time at a moment of the game, from which the later ones are counted
};
NAMES(TimelineData::DisableAction, None, Pause, Stop)
NAMES(TimelineData::UpdateType, Update, LateUpdate, FixedUpdate, TimeScaleIndependentUpdate)
}  // namespace Pavorine
