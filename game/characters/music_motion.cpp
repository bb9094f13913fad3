#include "game/characters/music_motion.h"

#include <algorithm>

#include "engine/assets.h"

namespace Live {
REGISTER(MusicMotion)

void MusicMotion::Awake() { player_ = Object()->Add<ClipPlayer>(); }

void MusicMotion::Start() {
  if (song_ || idle.empty()) return;
  const Ref<Clip> clip = BuiltIn<Clip>(idle);
  player_->clips = {clip};
  player_->loops = true;
  player_->Play(clip->name);
}

void MusicMotion::FollowSong(Ref<InGame::StageMoment> song) {
  song_ = song;
  player_->Stop();
  song->Director()->Opened.Add(this, [this](const Complex& opened) {
    dances_ = BuiltIn<Clip>(Format(dance, opened.danceId));
    appeals_ = BuiltIn<Clip>(Format(appeal, opened.danceId));
    slips_.clear();
    for (int i = 1; !slip.empty() && i <= opened.missMotionNumber; ++i)
      slips_.push_back(BuiltIn<Clip>(Format(slip, i)));
    results_.clear();
    for (const int version : {1, 2})
      if (!result.empty()) results_.push_back(BuiltIn<Clip>(Format(result, version)));
    if (!gameOver.empty()) gameOver_ = BuiltIn<Clip>(gameOver);
    player_->clips = {dances_, appeals_};
    if (gameOver_) player_->clips.push_back(gameOver_);
    for (const auto& more : {slips_, results_}) player_->clips.insert(player_->clips.end(), more.begin(), more.end());
  });
  song->Director()->PerformanceChanged.Add(this, [this](const InGame::Performance&) {
    player_->Stop();
    isActing_ = false;
    repeatsFrom_ = 0;
    repeats_ = 0;
  });
  song->Director()->EventDue.Add(this, [this](const StageEvent& event) {
    if (event.EventType == EventType::Result && !act.empty()) Obey(event.As<ResultEvent>());
  });
}

void MusicMotion::Obey(const ResultEvent& event) {
  if (!event.resultMotionType) {
    repeatsFrom_ = event.loopStartTime;
  } else if (const Ref<Clip> clip = BuiltIn<Clip>(Format(act, event.resultMotionName))) {
    if (std::ranges::find(player_->clips, clip) == player_->clips.end()) player_->clips.push_back(clip);
    player_->loops = true;
    player_->Play(clip->name, event.CrossFadeTime);
    player_->loops = false;
    isActing_ = true;
  }
}

// The end of a good result repeats for as long as it is shown, with its faces.
float MusicMotion::RepeatedTime(double since) {
  const float length = results_[0]->length;
  if (since < length || repeatsFrom_ <= 0 || repeatsFrom_ >= length) return float(since);
  const double part = length - repeatsFrom_;
  const int repeats = 1 + int((since - length) / part);
  if (std::exchange(repeats_, repeats) != repeats) song_->Director()->RepeatEnding(repeatsFrom_);
  return float(since - repeats * part);
}

void MusicMotion::Update() {
  if (!song_ || !dances_ || isActing_) return;
  const InGame::Performance& now = song_->Director()->Present();
  Ref<Clip> other;
  if (now.kind == now.Appeal) other = appeals_;
  if (now.kind == now.Miss && !slips_.empty()) other = slips_[size_t(now.motion - 1)];
  if (now.kind == now.Result && !results_.empty()) other = results_[now.motion == 2];
  if (now.kind == now.GameOver) other = gameOver_;
  const double since = song_->Seconds() - (other ? now.since : 0);
  player_->Sample((other ? other : dances_)->name,
                  other && now.kind == now.Result ? RepeatedTime(since) : float(since));
}
}  // namespace Live
