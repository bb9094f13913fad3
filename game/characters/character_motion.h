// The motions of a character. Her body plays one motion at a time, her face another one for the mouth.
//
//   unit->SetupMotion({{"resource3d/motions/dance/", "dance001_1"}}, [this] { unit_->Play("dance001_1", 0, 1); });
//
// Motions go by their names. An unknown one is logged, and she goes on as before. All times are in seconds.
#pragma once

#include "game/characters/character_model.h"

namespace Live {
class CharacterMotion : public CharacterModel {
  FIELDS_OF(CharacterMotion, CharacterModel)

 public:
  // Each adds to the motions that she knows.
  void SetupMotion(std::vector<MotionFile> motions, std::function<void()> callback);
  void SetupMotion(std::vector<Ref<Clip>> clips);  // motions that several characters share
  void SetupFacialMotion(std::function<void()> callback);
  void CleanupMotion();

  // Plays it at once, from `offset` on. Speed 0 shows a single pose.
  void Play(std::string_view motionName, float offset, float speed, bool isResumeFromPause = false);
  // Fades to it. The callback comes once, when the motion has ended, unless another one has begun before.
  void Play(std::string_view motionName, float offset, float transition, std::function<void()> endCallback);
  // Plays it at once, and keeps the stops. Each clip is a state of its own.
  void PlayStateClip(std::string_view clipName, float offset) { CrossFadeBodyAnimation(clipName, 0, offset); }
  void CrossFadeBodyAnimation(std::string_view motionName, float transitionTime, float offset = 0);
  void CrossFadeFacialAnimation(std::string_view facialName, float transitionTime);
  void MicMotionPlay(std::string_view motionName, float offset, float speed);  // moves the stand of her microphone
  // Shows this moment of the present motion in the coming frame. Called in every frame, it keeps her in time with
  // music. She goes on by herself when it is no longer called.
  void FollowTime(double seconds);
  void ForcePause(bool isPaused);

  // The motion stops after `pause` seconds from now and goes on after `resume`. A motion with a part that repeats, like
  // a nod, repeats it until then instead of standing still. Another call adds a second stop.
  void SetPauseResumeTime(float pause, float resume);
  void InitializePartLoopParameter();  // forgets all stops

  std::string_view CurrentMotion() const { return currentMotion_; }  // empty before the first one
  bool HasMotion(std::string_view motionName) const { return bool(bodyResourceLoader_.GetMotionName(motionName)); }
  float GetAnimatorLength(std::string_view motionName) const;  // 0 when she does not know it
  float GetCurrentAnimatorLength() const { return bodyAnimator ? bodyAnimator->Length() : 0; }
  float GetMotionElapsedTime() const { return bodyAnimator ? bodyAnimator->Time() : 0; }
  float GetNormalizedTime() const;
  bool IsPlay(float normalizedTime = 1) const { return bodyAnimator && GetNormalizedTime() < normalizedTime; }

  void Update() override;
  void Cleanup() override;

 private:
  struct Stop {
    float pause, resume;
  };
  Id FindState(std::string_view motionName) const;
  void BeginMotion(std::string_view motionName);
  void SetSpeed(float speed);
  void FindPartLoop();
  void KeepStops();

  std::function<void()> motionEnd_;
  std::string currentMotion_;
  bool isFollowing_ = false;  // the music decides on the speed
  std::vector<Stop> stops_;
  float sinceStops_ = 0;                      // seconds since the last stop was added
  const PartLoopMotion* partLoop_ = nullptr;  // of the present motion, while there are stops
};
}  // namespace Live
