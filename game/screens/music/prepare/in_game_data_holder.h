// The guests who can help in the prepared live.
//
//   const auto holder = InGameDataHolder::Instance();
//   holder->HoldData(this, [=, this](bool isDone) { Show(holder->GetGuestList()); });
#pragma once

#include "game/api/records/data/players.h"
#include "game/screens/data_holder.h"

namespace Live {
class InGameDataHolder final : public DataHolder<InGameDataHolder, SceneMenuType::InGame> {
 public:
  using Guests = std::vector<Api::PlayerGuestSummary>;

  // Asks the server, unless the guests of this live are there. False: it refused, and there are none.
  void HoldData(Ref<Thing> caller, Callback callback);
  bool AlreadyDataSetup() const { return loadedLive_ >= 0; }  // also when the server has refused
  void ClearData();
  const Guests& GetGuestList() const { return guests_; }
  // Whom the player has chosen among them: nobody if there are none, and no answer before they are there.
  std::optional<Api::PlayerGuestSummary> ChosenGuest(int live) const;

 private:
  void Take(int live, bool isDone, Guests guests);

  static constexpr int none = -1;
  Guests guests_;
  int loadedLive_ = none;  // 0: the server has refused
  int awaitedLive_ = none;
  std::vector<Callback> waiting_;
};
}  // namespace Live
