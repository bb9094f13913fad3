#include "game/characters/music_motion.h"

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
    if (!result.empty()) result_ = BuiltIn<Clip>(result);
    if (!gameOver.empty()) gameOver_ = BuiltIn<Clip>(gameOver);
    player_->clips = {dances_, appeals_};
    for (const Ref<Clip>& ending : {result_, gameOver_})
      if (ending) player_->clips.push_back(ending);
    player_->clips.insert(player_->clips.end(), slips_.begin(), slips_.end());
  });
}

void MusicMotion::Update() {
  if (!song_ || !dances_) return;
  const InGame::Performance& now = song_->Director()->Present();
  Ref<Clip> other;
  if (now.kind == now.Appeal) other = appeals_;
  if (now.kind == now.Miss && !slips_.empty()) other = slips_[size_t(now.motion - 1)];
  if (now.kind == now.Result) other = result_;
  if (now.kind == now.GameOver) other = gameOver_;
  player_->Sample((other ? other : dances_)->name, float(song_->Seconds() - (other ? now.since : 0)));
}
}  // namespace Live
