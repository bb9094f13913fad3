#include "game/screens/music/prepare/in_game_data_holder.h"

#include "game/api/records/guest.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/live_choices.h"
#include "game/data/session/session.h"

namespace Live {
void InGameDataHolder::HoldData(Ref<Thing> caller, Callback callback) {
  const int live = Session<BasicInGamePrepareData>().LivePlayId;
  const Callback end = Expect(caller, std::move(callback));
  if (live == loadedLive_) return end(true);
  waiting_.push_back(end);
  if (live == awaitedLive_) return;
  ClearData();
  awaitedLive_ = live;
  StartTask(ApiCallManager::Instance()->GuestSummaryList(
      live,
      [=, this](const Api::ResponseGuestSummaryList& answer) {
        Take(live, true, answer.GuestSummaryList.value_or(Guests()));
      },
      [=, this](const std::string&) { Take(live, false, {}); }));
}
// An answer for another live comes too late. Its callers wait for the guests of the present one.
void InGameDataHolder::Take(int live, bool isDone, Guests guests) {
  if (live != awaitedLive_) return;
  awaitedLive_ = none;
  loadedLive_ = isDone ? live : 0;
  guests_ = std::move(guests);
  for (const Callback& end : std::exchange(waiting_, {})) end(isDone);
}
std::optional<Api::PlayerGuestSummary> InGameDataHolder::ChosenGuest(int live) const {
  if (loadedLive_ && loadedLive_ != live) return {};
  std::vector<std::string> keys;
  for (const Api::PlayerGuestSummary& guest : guests_) keys.push_back(guest.GuestKey);
  const auto found = std::ranges::find(guests_, Chosen<LiveGuest>(keys), &Api::PlayerGuestSummary::GuestKey);
  return found == guests_.end() ? Api::PlayerGuestSummary() : *found;
}
void InGameDataHolder::ClearData() {
  guests_.clear();
  loadedLive_ = none;
}
}  // namespace Live
