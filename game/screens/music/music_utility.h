// Which songs can be chosen and played, and their prices. `music` may be null everywhere.
#pragma once

#include "engine/image.h"
#include "game/api/records/data/kinds.h"
#include "game/data/player/music_player_data.h"
#include "game/data/player/play_targets.h"
#include "game/data/session/basic_in_game_prepare_data.h"

namespace Live {
namespace MusicSelectUtility {
inline bool IsUnlock(const MusicPlayerData* music) { return music && music->SaveData; }
inline bool IsNew(const MusicPlayerData* music) { return music && IsNew(*music); }
inline bool IsMusicVideo(const MusicPlayerData* music) {
  return music && music->Difficulty == DifficultyType::MusicVideo;
}

int GetHasCost(MusicCategory category);  // the player's stamina, or his items of the current event
bool IsInCostRange(const MusicPlayerData* music, CostRateType rate);
// Tells a player who lacks items how to get them. False: he lacks stamina, which he can recover.
bool TellOfItems(MusicCategory category);

// The condition that opens the song. Empty if `song` lacks the easy difficulty.
std::string GetUnlockConditionText(const MusicSelectData& song, DifficultyType difficulty);
std::string GetDifficultyUnlockConditionText(DifficultyType difficulty);  // of a song that is open
std::string SceneThatUnlocks(const MusicSelectData& song);  // where the player meets that condition; empty: here
}  // namespace MusicSelectUtility

namespace MusicUtility {
const MusicPlayerDataList& MusicPlayerDataList();
std::shared_ptr<MusicPlayerData> FindMusicPlayerDataByMusicId(int musicId, DifficultyType difficulty);
std::shared_ptr<MusicPlayerData> FindMusicPlayerDataByLivePlayId(int livePlayId);
int GetHasRehearsalTicketCount();
inline bool IsPlayableRehearsal() { return GetHasRehearsalTicketCount() > 0; }
Ref<Sprite> LetterOf(LivePlayTargetRank rank);  // in white; none without a rank
}  // namespace MusicUtility
}  // namespace Live
