// The titles that the player can wear. Which ones he has won, the server tells page by page, from the lowest id on.
#pragma once

#include <vector>

#include "game/data/master/tables/items.h"

namespace Live {
struct PlayerTitleData {
  const Live::MasterTitle* MasterTitle = nullptr;
  bool IsAcquiredTitle = false;

  int TitleId() const { return MasterTitle ? MasterTitle->TitleId : 0; }
};
enum class PlayerTitleState { All, Unacquired, Obtained };
NAMES(PlayerTitleState, All, Unacquired, Obtained)

namespace PlayerTitleUtility {
inline constexpr int GetTitleMaxListCountInAPI = 100;  // a page

int GetAppliedPlayerTitleId();
inline bool IsMatchtAppliedData(const PlayerTitleData& data) { return data.TitleId() == GetAppliedPlayerTitleId(); }
inline bool IsChangeablePlayerTitle(const PlayerTitleData& data) { return data.IsAcquiredTitle; }
bool IsIncludeTabData(PlayerTitleState tab, const PlayerTitleData& data);
std::vector<PlayerTitleData> GetPlayerDataListByState(const std::vector<PlayerTitleData>& all, PlayerTitleState state);
int GetLastAcquiredTitleIdInDataList(const std::vector<PlayerTitleData>& all);  // after which the next page begins
}  // namespace PlayerTitleUtility
}  // namespace Live
