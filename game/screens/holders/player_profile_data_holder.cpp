#include "game/screens/holders/player_profile_data_holder.h"

#include <algorithm>

namespace Live {
void PlayerProfileDataHolder::HoldData() {
  ++loads_;
  StartTask(ApiCallManager::Instance()->PlayerPlayData(
      [this](const Api::ResponsePlayerPlayData& answer) {
        --loads_;
        playData_ = answer.PlayData.value_or(Api::PlayerPlayData());
      },
      [this](const std::string&) { --loads_; }));
}
int PlayerProfileDataHolder::PlayerClearStoryCount() const {
  constexpr int read = 2;
  const PlayerData& player = DataManager::Instance()->PlayerData;
  return int(std::ranges::count(player.PlayerCharacterStoryList, read, &Api::PlayerCharacterStory::State) +
             std::ranges::count(player.PlayerMainStoryList, read, &Api::PlayerMainStory::State));
}
}  // namespace Live
