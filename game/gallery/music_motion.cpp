/*
 * Loads the dance and appeal clips of a song when the score engine opens it, then samples one of
 * them each frame at the song's own moment.
 */
#include "game/gallery/music_motion.h"

#include "engine/assets.h"
#include "game/gallery/concert.h"

namespace Gallery {
REGISTER(MusicMotion)

void MusicMotion::Awake() {
  player_ = Object()->Add<ClipPlayer>();
  ScoreEngine::OfStage()->Opened.Add(this, [this](const Live::Complex& song) {
    dances_ = BuiltIn<Clip>(Format(dance, song.danceId));
    appeals_ = BuiltIn<Clip>(Format(appeal, song.danceId));
    player_->clips = {dances_, appeals_};
  });
}

void MusicMotion::Update() {
  if (!dances_) return;
  const Live::InGame::Performance& now = ScoreEngine::OfStage()->Present();
  const bool isAppeal = now.kind == now.Appeal && appeals_;
  // An appeal is sampled from its start: at moment 62, since 60, it stands at 2.
  player_->Sample((isAppeal ? appeals_ : dances_)->name, float(Concert::Moment() - (isAppeal ? now.since : 0)));
}
}  // namespace Gallery
