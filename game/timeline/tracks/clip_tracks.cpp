#include "game/timeline/tracks/clip_tracks.h"

#include <cmath>

namespace Pavorine {
REGISTER(PVAnimationTrack)
REGISTER(PVAudioTrack)

float PVAnimationKey::TimeAt(const Moment& moment) const {
  const float length = pvClip->length, time = std::max(0.0f, moment.frame - float(frame)) / float(moment.frameRate);
  if (length <= 0 || (wrapMode != WrapMode::Loop && wrapMode != WrapMode::PingPong)) return std::min(time, length);
  const float in = std::fmod(time, length);
  return wrapMode == WrapMode::PingPong && int(time / length) % 2 ? length - in : in;
}

void PVAnimationTrack::UpdateCache() {
  KeyedTrack::UpdateCache();
  clips_.clear();
  for (const PVAnimationKey& key : keys)
    if (std::ranges::find(clips_, key.pvClip) == clips_.end()) clips_.push_back(key.pvClip);
  if (!target) return;
  player_ = target->Get<ClipPlayer>();
  if (!player_) player_ = target->Add<ClipPlayer>();
}
void PVAnimationTrack::PreviewFrame(const Moment& moment) {
  const PVAnimationKey* key = KeyBefore(moment.frame);
  if (!key) key = &keys.front();
  if (!key->pvClip || !player_) return;
  const float since = (moment.frame - float(key->frame)) / float(moment.frameRate);
  const float share = key->crossfade && since < key->crossfadeTime ? std::max(since, 0.0f) / key->crossfadeTime : 1;
  const PVAnimationKey* const before = key == keys.data() || share == 1 ? nullptr : key - 1;
  if (before && before->pvClip)
    player_->Sample({{before->pvClip, before->TimeAt(moment)}, {key->pvClip, key->TimeAt(moment), share}}, clips_);
  else player_->Sample({{key->pvClip, key->TimeAt(moment), share}}, clips_);
}
int PVAnimationTrack::RestingKey(const Moment& moment) const {
  const PVAnimationKey* const key = KeyBefore(moment.frame);
  if (!key) return isBeforeFirstKey;
  const float since = (moment.frame - float(key->frame)) / float(moment.frameRate);
  const bool hasEnded = key->wrapMode == WrapMode::Once && key->pvClip && since >= key->pvClip->length;
  return hasEnded ? int(key - keys.data()) : moves;
}
int PVAnimationTrack::FramesOfLastKey(int frameRate) const {
  return keys.back().pvClip ? Ceil(keys.back().pvClip->length * float(frameRate) - 1e-3f) : 0;
}

static bool IsSounding(const SoundSource& source) {
  return source.GetStatus() > SoundSource::Stopped && source.GetStatus() < SoundSource::Ended;
}
void PVAudioTrack::UpdateCache() {
  KeyedTrack::UpdateCache();
  sources_.clear();
  if (target && target->Get<SoundSource>()) sources_.push_back(target->Get<SoundSource>());
}
std::vector<Ref<SoundSource>>& PVAudioTrack::Sources() {
  if (std::ranges::any_of(sources_, [](const Ref<SoundSource>& source) { return !source; })) sources_.clear();
  return sources_;
}
void PVAudioTrack::Play(const PVAudioKey& key, float from) {
  Ref<SoundSource> source = sources_.front();
  if (key.oneShot) {
    const auto free = std::find_if(sources_.begin() + 1, sources_.end(),
                                   [](const Ref<SoundSource>& other) { return !IsSounding(*other); });
    if (free == sources_.end()) {
      const Ref<SoundSource> made = target->Add<SoundSource>();
      made->sheet = source->sheet;
      made->volume = source->volume;
      sources_.push_back(made);
      source = made;
    } else {
      source = *free;
    }
    source->pitch = sources_.front()->pitch;
  } else if (source->cue == key.audioClip && IsSounding(*source)) {
    return;
  }
  source->cue = key.audioClip;
  source->loops = key.loop;
  source->Play(from);
}
void PVAudioTrack::Pass(const Passage& passage) {
  if (Sources().empty() || passage.IsBackwards() || passage.isJump) return;
  EachPassed(passage, [this](const PVAudioKey& key) { Play(key, 0); });
}
// What would sound by now if the take had played from its beginning.
void PVAudioTrack::PlayFrom(const PVAudioKey& key, const Moment& moment) {
  const float since = (moment.frame - float(key.frame)) / float(moment.frameRate);
  const float length = CueSheets::Length(sources_[0]->sheet, key.audioClip);
  if (length > 0 && (key.loop || since < length)) Play(key, std::fmod(since, length));
}
void PVAudioTrack::PlayStart(const Moment& moment) {
  if (Sources().empty()) return;
  Stop();
  const PVAudioKey* const key = KeyBefore(moment.frame);
  if (key && !key->oneShot) PlayFrom(*key, moment);
}
void PVAudioTrack::PreviewFrame(const Moment& moment) {
  const PVAudioKey* const key = moment.playSpeed > 0 ? KeyBefore(moment.frame) : nullptr;
  const int index = key ? int(key - keys.data()) : -1;
  if (std::exchange(previewed_, index) == index || !key || Sources().empty()) return;
  SetAnimScale(moment.playSpeed);
  key->oneShot ? Play(*key, 0) : PlayFrom(*key, moment);
}
void PVAudioTrack::Stop() {
  lastRound_.Stop();
  playsOut_ = false;
  for (const Ref<SoundSource>& source : Sources()) source->Stop();
}
// A loop in its last second plays out.
void PVAudioTrack::Pause() {
  for (const Ref<SoundSource>& source : Sources()) source->SetPaused(true);
  if (sources_.empty() || !sources_[0]->loops || sources_[0]->GetStatus() != SoundSource::Playing) return;
  const Ref<SoundSource> looping = sources_[0];
  const float length = CueSheets::Length(looping->sheet, looping->cue);
  const float left = length - std::fmod(float(looping->Position()), std::max(length, 1e-3f));
  if (left >= 1) return;
  playsOut_ = true;
  looping->SetPaused(false);
  lastRound_ = Animate(looping, 0, 1, left / looping->pitch, [](float) {}).Then([looping] { looping->Stop(); });
}
void PVAudioTrack::Resume() {
  if (std::exchange(playsOut_, false) && !Sources().empty()) {
    if (lastRound_.IsOver()) sources_[0]->Play();
    else lastRound_.Stop();
  }
  for (const Ref<SoundSource>& source : Sources()) source->SetPaused(false);
}
void PVAudioTrack::SetAnimScale(float scale) {
  for (const Ref<SoundSource>& source : Sources()) source->pitch = scale;
}
int PVAudioTrack::FramesOfLastKey(int frameRate) const {
  if (keys.back().loop || sources_.empty()) return 0;
  return Ceil(CueSheets::Length(sources_[0]->sheet, keys.back().audioClip) * float(frameRate) - 1e-3f);
}
}  // namespace Pavorine
