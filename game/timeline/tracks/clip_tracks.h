// Tracks that play what has a length of its own: motions and sounds.
#pragma once

#include <cmath>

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
  int CountFrames(int frameRate) const;
  // For callbacks: leaves the clip to a player, which goes on without the take, and loops instead of playing backwards.
  // Does nothing on the way back, or when the take is already behind the end of the clip.
  void Begin(const Ref<ClipPlayer>& player, const Passage& passage, int frameRate) const;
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
  bool oneShot = false;  // sounds together with what plays already. Others replace it
  FIELDS_OF(PVAudioKey, PVKey, audioClip, loop, oneShot)

  static uint64_t GetTimeInSamples(int frequency, float time) {
    return uint64_t(std::llround(std::max(double(time), 0.0) * frequency));
  }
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
  std::optional<float> PlaceIn(const PVAudioKey& key, const Moment& moment) const;
  void Begin(const PVAudioKey& key, float from);
  void PlayOut(const Ref<SoundSource>& song);  // a loop ends with its present round
  std::vector<Ref<SoundSource>> Begun() const;
  Ref<SoundSource> Song() const { return source_ && begun_ && source_->cue == begun_ ? source_ : nullptr; }

  Ref<SoundSource> source_;                 // the target's, which others may use, too
  Id begun_;                                // the cue that this track has begun there
  std::vector<Ref<SoundSource>> oneShots_;  // of the track alone
  float scale_ = 1;                         // the speed of the take
  int previewed_ = -1;                      // index of the key whose sound a preview has begun
  Tween lastRound_;                         // of a loop that plays out
  bool playsOut_ = false;
};
}  // namespace Pavorine
