/*
 * Poses the object by the song's clock: each update samples the dance clip at the song's time, or
 * the appeal clip from the appeal's start.
 */
#include "game/stage/music_motion.h"

#include "engine/assets.h"

namespace Live {
REGISTER(MusicMotion)

void MusicMotion::FollowSong(Ref<InGame::StageMoment> song) {
  song_ = song;
  song->Director()->Opened.Add(this, [this](const Complex& opened) {
    player_->clips = {BuiltIn<Clip>(Format(dance, opened.danceId)), BuiltIn<Clip>(Format(appeal, opened.danceId))};
  });
}

void MusicMotion::Update() {
  if (!song_ || player_->clips.empty()) return;
  const InGame::Performance& now = song_->Director()->Present();
  // Without an appeal clip the index stays 0, the dance.
  const bool isAppeal = now.kind == now.Appeal && player_->clips[1];
  if (const Ref<Clip> clip = player_->clips[isAppeal])
    player_->Sample(clip->name, float(song_->Seconds() - (isAppeal ? now.since : 0)));
}
}  // namespace Live
