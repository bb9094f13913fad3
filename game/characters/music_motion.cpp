#include "game/characters/music_motion.h"

#include "engine/assets.h"
#include "game/live/score_engine.h"
#include "game/live/stage_moment.h"

namespace Live {
using InGame::ScoreEngine;
using InGame::StageMoment;
REGISTER(MusicMotion)

void MusicMotion::Awake() {
  player_ = Object()->Add<ClipPlayer>();
  ScoreEngine::OfStage()->Opened.Add(this, [this](const Live::Complex& song) {
    dances_ = BuiltIn<Clip>(Format(dance, song.danceId));
    appeals_ = BuiltIn<Clip>(Format(appeal, song.danceId));
    slips_.clear();
    for (int i = 1; !slip.empty() && i <= song.missMotionNumber; ++i) slips_.push_back(BuiltIn<Clip>(Format(slip, i)));
    player_->clips = {dances_, appeals_};
    player_->clips.insert(player_->clips.end(), slips_.begin(), slips_.end());
  });
}

void MusicMotion::Update() {
  if (!dances_) return;
  const Live::InGame::Performance& now = ScoreEngine::OfStage()->Present();
  Ref<Clip> other;
  if (now.kind == now.Appeal) other = appeals_;
  if (now.kind == now.Miss && !slips_.empty()) other = slips_[size_t(now.motion - 1)];
  player_->Sample((other ? other : dances_)->name, float(StageMoment::moment - (other ? now.since : 0)));
}
}  // namespace Live
