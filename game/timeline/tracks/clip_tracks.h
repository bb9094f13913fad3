// Tracks that play what has a length of its own: motions and sounds.
#pragma once

#include "engine/animator.h"
#include "engine/sound.h"
#include "engine/tween.h"
#include "game/timeline/track.h"

namespace Pavorine {
// Default, ClampForever: the last picture stays. Once: and then the object is left to others.
enum class WrapMode { Default, Once, Loop, PingPong = 4, ClampForever = 8 };
NAMES(WrapMode, Default, Once, Loop, PingPong, ClampForever)

struct PVAnimationKey : PVKey {
  Ref<Clip> pvClip;  // "@figures/motions/wave"
  WrapMode wrapMode = WrapMode::Default;
  bool crossfade = true;  // from the key before it. The first one fades in
  float crossfadeTime = 0.3f;
  FIELDS_OF(PVAnimationKey, PVKey, pvClip, wrapMode, crossfade, crossfadeTime)

  float TimeAt(const Moment& moment) const;  // the moment of the clip
};
class PVAnimationTrack : public KeyedTrack<PVAnimationKey> {
  FIELDS_OF(PVAnimationTrack, KeyedTrack<PVAnimationKey>)

 public:
  std::string_view GetTrackType() const override { return "Animation"; }
  bool CanTween() const override { return false; }
  void UpdateCache() override;
  void PreviewFrame(const Moment& moment) override;
  bool VerifyComponents(GameObject& object, bool adds) const override {
    return HasComponent(object, "ClipPlayer", adds);
  }

 private:
  int RestingKey(const Moment& moment) const override;
  int FramesOfLastKey(int frameRate) const override;
  Ref<ClipPlayer> player_;        // shared with other tracks of the target
  std::vector<Ref<Clip>> clips_;  // of all keys
};

struct PVAudioKey : PVKey {
  Id audioClip;  // a cue in the sheet of the target's SoundSource
  bool loop = false;
  bool oneShot = false;  // sounds together with what plays already
  FIELDS_OF(PVAudioKey, PVKey, audioClip, loop, oneShot)
};
class PVAudioTrack : public KeyedTrack<PVAudioKey> {
  FIELDS_OF(PVAudioTrack, KeyedTrack<PVAudioKey>)

 public:
  std::string_view GetTrackType() const override { return "Audio"; }
  bool CanTween() const override { return false; }
  bool VerifyComponents(GameObject& object, bool adds) const override {
    return HasComponent(object, "SoundSource", adds);
  }
  void UpdateCache() override;
  void PreviewFrame(const Moment& moment) override;
  void Pass(const Passage& passage) override;
  void PlayStart(const Moment& moment) override;
  void Stop() override;
  void Pause() override;
  void Resume() override;
  void SetAnimScale(float scale) override;

 private:
  int FramesOfLastKey(int frameRate) const override;
  std::vector<Ref<SoundSource>>& Sources();  // empty when the target's one is gone
  void Play(const PVAudioKey& key, float from);
  void PlayFrom(const PVAudioKey& key, const Moment& moment);
  Tween lastRound_;  // of a loop that plays out during a pause
  bool playsOut_ = false;
  int previewed_ = -1;                     // index of the key whose sound a preview has begun
  std::vector<Ref<SoundSource>> sources_;  // the first one is the target's; the others sound together with it
};
}  // namespace Pavorine
