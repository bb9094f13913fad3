// What can be played, with the player's records: an entry for each song at each difficulty, and their groups by song.
#pragma once

#include "game/api/records/data/lives.h"
#include "game/api/records/data/schedules.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/tables/songs.h"
#include "game/data/session/player_data.h"

namespace Live {
struct MusicPlayerData {
  int LivePlayId = 0, MusicId = 0;
  DifficultyType Difficulty = DifficultyType::NONE;
  MusicCategory MusicCondition = MusicCategory::NONE;
  std::optional<Api::PlayerLivePlay> SaveData;  // none: the song is still locked

  explicit MusicPlayerData(const Live::MasterLivePlay& live);
  const Live::MasterMusic* MasterMusic() const;
  const Live::MasterLivePlay* MasterLivePlay() const;
  const Live::MasterLivePlayTarget* MasterLivePlayTarget() const;
  int FlexibleUseStamina() const;  // that it costs now
};

struct MusicSelectData {
  int MusicId = 0;
  Live::MusicPlayerDataList playerData;  // one for each difficulty, in the order in which they came

  const Live::MasterMusic* MasterMusic() const;
  std::vector<DifficultyType> GetDifficultyList() const;
  std::shared_ptr<MusicPlayerData> GetPlayerData(DifficultyType difficulty) const;  // or none
};

namespace MusicDataUtility {
MusicPlayerDataList CreateMusicPlayerDataList(const std::vector<MasterLivePlay>& lives);
std::vector<MusicSelectData> CreateMusicSelectDataList(const MusicPlayerDataList& all);
std::vector<MusicSelectData> FilterInMusicCategory(const std::vector<MusicSelectData>& songs, MusicCategory category);
}  // namespace MusicDataUtility

namespace MusicSelectUtility {
// The campaigns that hold for this song now.
std::vector<Api::CampaignSchedule> GetCampaignDataFromMusicData(const MusicPlayerData& music);
bool IsUseStaminaHalf(const MusicPlayerData& music);
}  // namespace MusicSelectUtility
}  // namespace Live
