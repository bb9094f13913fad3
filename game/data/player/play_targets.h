// The targets of a song at one difficulty: a score, a combo and a number of clears for each rank. Reaching one for the
// first time earns a reward, which depends only on the difficulty.
#pragma once

#include "game/data/config/item_data_simple.h"
#include "game/data/player/music_player_data.h"

namespace Live {
enum class LivePlayTargetCategory { NONE, Score, Combo, Clear };
NAMES(LivePlayTargetCategory, NONE, Score, Combo, Clear)
enum class LivePlayTargetRank { NONE, C, B, A, S };
NAMES(LivePlayTargetRank, NONE, C, B, A, S)

namespace MusicPlayTargetUtility {
using Category = LivePlayTargetCategory;
using Rank = LivePlayTargetRank;

int GetPlayTargetProgressValueBySaveData(const MusicPlayerData* music, Category category);  // the player's best
// The value that the rank needs; 0: the song does not have this rank.
int GetPlayTargetRankValue(const MasterLivePlayTarget* target, Category category, Rank rank);
Rank GetPlayTargetProgress(const MasterLivePlayTarget* target, Category category, int value);
Rank GetPlayTargetProgress(const MusicPlayerData* music, Category category);
ItemDataSimple GetPlayTargetRewardItemData(DifficultyType difficulty, Category category, Rank rank);
}  // namespace MusicPlayTargetUtility
}  // namespace Live
