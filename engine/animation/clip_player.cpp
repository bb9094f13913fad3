#include "engine/animation/playing_clip.h"
#include "engine/animation/pose.h"
#include "engine/core/core.h"

namespace engine {
REGISTER(ClipPlayer)

struct ClipPlayer::Playback {
  Pose pose;
  std::vector<PlayingClip> playing;  // the last one is the current one
  bool isFirst = false;
  double before = -1;
};
ClipPlayer::ClipPlayer() : playback_(new Playback) {}
ClipPlayer::~ClipPlayer() = default;

static ActiveList<ClipPlayer>& ClipPlayers() {
  static ActiveList<ClipPlayer> all;
  return all;
}
void ClipPlayer::OnEnable() { ClipPlayers().Join(*this); }
void ClipPlayer::OnDisable() {
  ClipPlayers().Leave(*this);
  playback_->before = -1;
}

static Ref<Clip> Named(const std::vector<Ref<Clip>>& clips, std::string_view name) {
  for (const Ref<Clip>& clip : clips)
    if (clip && clip->name == name) return clip;
  LogError("there is no clip {0} to play", name);
  return nullptr;
}

void ClipPlayer::Play(std::string_view name, float fadeSeconds) {
  const Ref<Clip> clip = Named(clips, name);
  if (!clip) return;
  auto& playing = playback_->playing;
  const bool fades = fadeSeconds > 0 && !playing.empty();
  if (!fades) playing.clear();
  playing.push_back({.clip = clip, .loops = loops, .share = fades ? 0.0f : 1.0f, .fadeSeconds = fadeSeconds});
  playback_->isFirst = true;
  playback_->pose.SearchAgain();
}
void ClipPlayer::Stop() { playback_->playing.clear(); }
bool ClipPlayer::IsPlaying() const {
  const auto& playing = playback_->playing;
  return !playing.empty() && (playing.back().loops || playing.back().time < playing.back().Length());
}
float ClipPlayer::Time() const { return playback_->playing.empty() ? 0 : float(playback_->playing.back().time); }

void ClipPlayer::Sample(std::string_view name, float time) {
  const PlayingClip moment{.clip = Named(clips, name), .loops = loops, .time = time};
  Stop();
  playback_->pose.Begin(Pose::Base::AsItStands);
  playback_->pose.Add(*Object(), moment.clip, moment.PoseTime(), 1, false);
  playback_->pose.Write();
}

void ClipPlayer::Sample(std::initializer_list<Sampled> moments, const std::vector<Ref<Clip>>& all) {
  Stop();
  playback_->pose.Begin(Pose::Base::AsItStands);
  for (const Ref<Clip>& clip : all)
    if (clip) playback_->pose.PutBack(*Object(), clip);
  for (const Sampled& one : moments) playback_->pose.Add(*Object(), one.clip, one.time, one.share, false);
  playback_->pose.Write();
}

void ClipPlayer::Step() {
  Playback& all = *playback_;
  const double seconds = all.before < 0 ? 0 : (Now.time - all.before) * speed;
  all.before = Now.time;
  if (all.playing.empty()) return;
  const double from = all.playing.back().time;
  AdvanceAll(all.playing, seconds);
  all.pose.Begin(Pose::Base::AsItStands);
  for (const PlayingClip& one : all.playing) all.pose.Add(*Object(), one.clip, one.PoseTime(), one.share, false);
  all.pose.Write();
  const PlayingClip current = all.playing.back();
  current.CallMethods(Object(), from, std::exchange(all.isFirst, false));
}
void StepClipPlayers() {
  ClipPlayers().Each([](ClipPlayer& player) { Guarded("a step", player, [&] { player.Step(); }); });
}
}  // namespace engine
