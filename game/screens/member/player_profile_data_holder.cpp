#include "game/screens/member/player_profile_data_holder.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/api/records/player.h"
#include "game/data/session/player_data.h"

namespace Live {
void PlayerProfileDataHolder::HoldData() {
  ++loads_;
  StartTask(ApiCallManager::Instance()->PlayerPlayData(
      [this](const Api::ResponsePlayerPlayData& answer) {
        --loads_;
        hasPlayData_ = true;
        playData_ = answer.PlayData.value_or(Api::PlayerPlayData());
      },
      [this](const std::string&) { --loads_; }));
}
static int CountOf(DifficultyType difficulty, int easy, int normal, int hard, int expert) {
  const int counts[] = {0, easy, normal, hard, expert};
  return size_t(difficulty) < std::size(counts) ? counts[size_t(difficulty)] : 0;
}
int PlayerProfileDataHolder::GetPlayerClearMusicCount(DifficultyType difficulty) const {
  return CountOf(difficulty, playData_.LiveClearEasy, playData_.LiveClearNormal, playData_.LiveClearHard,
                 playData_.LiveClearExpert);
}
int PlayerProfileDataHolder::GetPlayerFullComboMusicCount(DifficultyType difficulty) const {
  return CountOf(difficulty, playData_.FullComboEasy, playData_.FullComboNormal, playData_.FullComboHard,
                 playData_.FullComboExpert);
}
int PlayerProfileDataHolder::PlayerClearStoryCount() const {
  constexpr int read = 2;
  const PlayerData& player = Player();
  return int(std::ranges::count(player.PlayerCharacterStoryList, read, &Api::PlayerCharacterStory::State) +
             std::ranges::count(player.PlayerMainStoryList, read, &Api::PlayerMainStory::State));
}

// ---- actions of state machines

static PlayerProfileDataHolder& Profile() { return *PlayerProfileDataHolder::Instance(); }

ACTION(LIVE_PlayerProfileDataHolder_LoadData) { Profile().HoldData(); }

REPEATED_ACTION(LIVE_PlayerProfileDataHolder_GetIsLoading, EventName _isLoadingEvent, EventName _isNotLoadingEvent) {
  if (const EventName event = Profile().IsLoading() ? _isLoadingEvent : _isNotLoadingEvent) Send(event);
}

ACTION(LIVE_PlayerProfileDataHolder_GetPlayerPlayData, int& _albumCount, int& _clearStoryCount, int& _easyClearCount,
       int& _normalClearCount, int& _hardClearCount, int& _extraClearCount, int& _easyFullComboCount,
       int& _normalFullComboCount, int& _hardFullComboCount, int& _extraFullComboCount) {
  const Api::PlayerPlayData& record = Profile().PlayData();
  _albumCount = record.CardCollectionCount;
  _clearStoryCount = Profile().PlayerClearStoryCount();
  _easyClearCount = record.LiveClearEasy;
  _normalClearCount = record.LiveClearNormal;
  _hardClearCount = record.LiveClearHard;
  _extraClearCount = record.LiveClearExpert;
  _easyFullComboCount = record.FullComboEasy;
  _normalFullComboCount = record.FullComboNormal;
  _hardFullComboCount = record.FullComboHard;
  _extraFullComboCount = record.FullComboExpert;
}
}  // namespace Live
