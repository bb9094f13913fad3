#include "game/live/stage_moment.h"

namespace Live::InGame {
REGISTER(StageMoment)

void StageMoment::Follow(ScoreEngine& director, std::function<double()> clock) {
  director_ = &director;
  clock_ = std::move(clock);
  for (const Ref<IFollowsSong>& follower : Object()->GetAllBelow<IFollowsSong>(Search::All)) follower->FollowSong(this);
}

void StageMoment::Update() {
  if (!director_) return;
  const double before = std::exchange(seconds_, clock_());
  const double since = std::exchange(performanceSince_, director_->Present().since);
  hasJumped_ = seconds_ < before || seconds_ > before + 0.1 || since != performanceSince_;
  isResting_ = seconds_ == before;
}
}  // namespace Live::InGame
