#include "game/data/player/player_title_utility.h"

#include <algorithm>

#include "game/data/player/player_data_utility.h"

namespace Live {
int PlayerTitleUtility::GetAppliedPlayerTitleId() { return Player().PlayerInfo.TitleId; }
bool PlayerTitleUtility::IsIncludeTabData(PlayerTitleState tab, const PlayerTitleData& data) {
  return tab == PlayerTitleState::All || data.IsAcquiredTitle == (tab == PlayerTitleState::Obtained);
}
std::vector<PlayerTitleData> PlayerTitleUtility::GetPlayerDataListByState(const std::vector<PlayerTitleData>& all,
                                                                          PlayerTitleState state) {
  std::vector<PlayerTitleData> shown;
  std::ranges::copy_if(all, std::back_inserter(shown),
                       [state](const PlayerTitleData& data) { return IsIncludeTabData(state, data); });
  return shown;
}
const PlayerTitleData* PlayerTitleUtility::FindPlayerTitleDataById(const std::vector<PlayerTitleData>& all,
                                                                   int titleId) {
  const auto found = std::ranges::find(all, titleId, &PlayerTitleData::TitleId);
  return found == all.end() ? nullptr : &*found;
}
const PlayerTitleData* PlayerTitleUtility::GetAppliedPlayerTitleData(const std::vector<PlayerTitleData>& all) {
  return FindPlayerTitleDataById(all, GetAppliedPlayerTitleId());
}
int PlayerTitleUtility::GetLastAcquiredTitleIdInDataList(const std::vector<PlayerTitleData>& all) {
  int last = 0;
  for (const PlayerTitleData& data : all)
    if (data.IsAcquiredTitle) last = std::max(last, data.TitleId());
  return last;
}
}  // namespace Live
