// Songs with the player's results. MusicPlayerData is a song at one difficulty, MusicSelectData one with all of them.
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
  std::optional<Api::PlayerLivePlay> SaveData;  // empty if the song is locked

  explicit MusicPlayerData(const Live::MasterLivePlay& live);
  MusicPlayerData(const Live::MasterMusic& music, DifficultyType difficulty);
  const Live::MasterMusic* MasterMusic() const;
  const Live::MasterLivePlay* MasterLivePlay() const;
  const Live::MasterLivePlayTarget* MasterLivePlayTarget() const;
  int FlexibleUseStamina() const;  // the current price, which campaigns can reduce
};

struct MusicSelectData {
  int MusicId = 0;
  Live::MusicPlayerDataList playerData;  // one for each difficulty

  const Live::MasterMusic* MasterMusic() const;
  MusicCategory Category() const { return MusicCategory(MasterMusic()->MusicCondition); }
  bool IsMatchMusic(int musicId) const { return MusicId == musicId; }
  bool IsMatchMusic(const MusicPlayerData& music) const { return IsMatchMusic(music.MusicId); }
  void RegisterPlayerData(const std::shared_ptr<MusicPlayerData>& music);  // the first of a difficulty stays
  std::vector<DifficultyType> GetDifficultyList() const;
  std::shared_ptr<MusicPlayerData> GetPlayerData(DifficultyType difficulty) const;  // null if there is none
};

namespace MusicDataUtility {
MusicPlayerDataList CreateMusicPlayerDataList(const std::vector<MasterLivePlay>& lives);
std::vector<MusicSelectData> CreateMusicSelectDataList(const MusicPlayerDataList& all);
void UpdateMusicPlayerDataListSaveData(const MusicPlayerDataList& all, const std::vector<Api::PlayerLivePlay>& results);
std::vector<MusicSelectData> FilterInMusicCategory(const std::vector<MusicSelectData>& songs, MusicCategory category);
}  // namespace MusicDataUtility

namespace MusicSelectUtility {
// Returns the current campaigns for this song.
std::vector<Api::CampaignSchedule> GetCampaignDataFromMusicData(const MusicPlayerData& music);
inline bool IsNew(const MusicPlayerData& music) { return music.SaveData && music.SaveData->NewFlag == 1; }
bool IsInDisplayableTime(const MusicPlayerData& music);
bool IsSelectableConditionInMusicSelect(const MusicPlayerData& music);  // a song of an event only while that is open
}  // namespace MusicSelectUtility
}  // namespace Live
