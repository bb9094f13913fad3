#include "game/gallery/music_motion.h"

#include "game/gallery/concert.h"

namespace Gallery {
REGISTER(MusicMotion)

void MusicMotion::Start() {
  player_ = Object()->Add<ClipPlayer>();
  player_->clips = {clip};
}
void MusicMotion::Update() { player_->Sample(clip->name, float(Concert::Moment())); }
}  // namespace Gallery
