/*
 * Passes the keys of a song on to the followers below the stage's root, and works out how the
 * position in the song has moved since the last frame. Prepare starts the loading of all followers
 * before it waits for them; Follow subscribes them to the director and stores the clock that
 * Update reads. Until Follow has run, Update changes nothing.
 */
#include "game/live/stage_moment.h"

namespace Live::InGame {
REGISTER(StageMoment)

Task StageMoment::Prepare(std::shared_ptr<const Complex> song) {
  std::vector<Task> all;
  for (const Ref<IFollowsSong>& follower : Object()->GetAllBelow<IFollowsSong>(Search::All))
    all.push_back(follower->Prepare(song));
  co_await AllOf(std::move(all));
}

void StageMoment::Follow(ScoreEngine& director, std::function<double()> clock) {
  director_ = &director;
  clock_ = std::move(clock);
  for (const Ref<IFollowsSong>& follower : Object()->GetAllBelow<IFollowsSong>(Search::All)) {
    follower->song_ = this;
    director.PerformanceChanged.Add(follower.As<Thing>(), [=](const Performance& now) { follower->Begin(now); });
    director.EventDue.Add(follower.As<Thing>(), [=](const StageEvent& event) { follower->Obey(event); });
    director.FacialDue.Add(follower.As<Thing>(), [=](const Facial& key) { follower->ShowFace(key); });
    director.LipSyncDue.Add(follower.As<Thing>(), [=](const LipSync& key) { follower->MoveMouth(key); });
  }
}

void StageMoment::Update() {
  if (!director_) return;
  const double before = std::exchange(seconds_, clock_());
  const double since = std::exchange(performanceSince_, director_->Present().since);
  // After the exchange `since` is the old start and performanceSince_ the new one, so another
  // performance is a jump even at a continuous position. From 12.00 s, 12.05 is continuous, but
  // 12.15 and 11.99 are jumps.
  hasJumped_ = seconds_ < before || seconds_ > before + 0.1 || since != performanceSince_;
  isResting_ = seconds_ == before;
}
}  // namespace Live::InGame
