// The player's titles. The server sends the ids of the earned titles in pages, sorted by id.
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
inline constexpr int GetTitleMaxListCountInAPI = 100;  // the size of a page

int GetAppliedPlayerTitleId();
inline bool IsMatchAppliedData(const PlayerTitleData& data) { return data.TitleId() == GetAppliedPlayerTitleId(); }
inline bool IsChangeablePlayerTitle(const PlayerTitleData& data) { return data.IsAcquiredTitle; }
bool IsIncludeTabData(PlayerTitleState tab, const PlayerTitleData& data);
std::vector<PlayerTitleData> GetPlayerDataListByState(const std::vector<PlayerTitleData>& all, PlayerTitleState state);
const PlayerTitleData* FindPlayerTitleDataById(const std::vector<PlayerTitleData>& all, int titleId);
const PlayerTitleData* GetAppliedPlayerTitleData(const std::vector<PlayerTitleData>& all);
inline bool IsDisableUpdateHaveAcquiredTitleData(PlayerTitleState) { return false; }  // each tab may ask for more pages
int GetLastAcquiredTitleIdInDataList(const std::vector<PlayerTitleData>& all);  // the next page begins after this id
}  // namespace PlayerTitleUtility
}  // namespace Live
