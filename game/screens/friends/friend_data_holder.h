// The player's friends, requests from other players, guests for a live, and players that a search has found.
#pragma once

#include "game/api/records/friend.h"
#include "game/data/player/units/player_guest_extension.h"
#include "game/screens/data_holder.h"

namespace Live {
NAMES(ExecResult, Success, Error_AlreadyFriend, Error_OverFriendCount, Error_OverFriendCountByGuest, Error)

class FriendDataHolder final
    : public DataHolder<FriendDataHolder, SceneMenuType::Other, ExecResult, ExecResult::Error> {
  template <auto call> struct Operation {
    void operator()(Ref<Thing> caller, std::string guestKey, Callback callback) const {
      Instance()->Change<call>(caller, std::move(guestKey), std::move(callback));
    }
  };

 public:
  using Guests = std::vector<Api::PlayerGuestSummary>;

  const Guests& FriendList() const { return friends_; }  // Status tells their relationship to the player
  const Guests& AssistList() const { return assists_; }
  const Guests& SearchList() const { return found_; }
  Guests GetFriendList(FriendStatusType status) const;
  const Api::PlayerGuestSummary* FindGuestData(const std::string& guestKey) const;  // null if he is in no list
  FriendStatusType StatusOf(const std::string& guestKey) const;
  static Api::PlayerGuestSummary ConvGuestData(const Api::PlayerGuest& guest);

  // Reads the lists of friends and of helpers.
  void LoadFriendList(Ref<Thing> caller, Callback callback);
  void GuestSearch(Ref<Thing> caller, std::string searchKey, Callback callback);

  // These change the relationship to another player, which the lists then show:
  //
  //   FriendDataHolder::Instance()->FriendAccept(this, guestKey, [this](ExecResult result) { ... });
  Operation<&ApiCallManager::FriendFavorite> FriendFavorite;
  Operation<&ApiCallManager::FriendCancelFavorite> FriendCancelFavorite;
  Operation<&ApiCallManager::FriendRequest> FriendRequest;
  Operation<&ApiCallManager::FriendCancel> FriendRequestCancel;
  Operation<&ApiCallManager::FriendAccept> FriendAccept;
  Operation<&ApiCallManager::FriendDeny> FriendReject;
  Operation<&ApiCallManager::FriendRemove> FriendRemove;

 private:
  // Requests can be in vain, because one of the two has too many friends. Their answer tells it, and a dialog why.
  template <auto call> void Change(const Ref<Thing>& caller, std::string guestKey, Callback callback) {
    const Callback end = Expect(caller, std::move(callback));
    const auto answered = [=, this](const auto& answer) {
      if (answer.PlayerFriendList) Merge(*answer.PlayerFriendList);
      ExecResult result = ExecResult::Success;
      if constexpr (requires { answer.ExecResult; }) result = Live::ExecResult(answer.ExecResult);
      if (result != ExecResult::Success && answer.PlayerFriendList) TellWhy(*answer.PlayerFriendList, result);
      end(result);
    };
    // What is refused shows that the other player has changed something.
    const auto refused = [=, this](const auto&) { LoadFriendList(caller, Ends(end, ExecResult::Error)); };
    StartTask(((*ApiCallManager::Instance()).*call)(std::move(guestKey), answered, refused));
  }
  void Merge(const std::vector<Api::PlayerGuest>& changed);
  static void TellWhy(const std::vector<Api::PlayerGuest>& guests, ExecResult result);

  Guests friends_, assists_, found_;
};

Task ShowProfile(std::string guestKey);  // leads to the page of any player
}  // namespace Live
