#include "game/data/player/play_targets.h"

namespace Live::MusicPlayTargetUtility {
int GetPlayTargetProgressValueBySaveData(const MusicPlayerData* music, Category category) {
  if (!music || !music->SaveData) return 0;
  switch (category) {
    case Category::Score: return music->SaveData->MaxScore;
    case Category::Combo: return music->SaveData->MaxCombo;
    case Category::Clear: return music->SaveData->StageClearCount;
    default: return 0;
  }
}
Rank GetPlayTargetProgress(const MusicPlayerData* music, Category category) {
  return music ? GetPlayTargetProgress(music->MasterLivePlayTarget(), category,
                                       GetPlayTargetProgressValueBySaveData(music, category))
               : Rank::NONE;
}
}  // namespace Live::MusicPlayTargetUtility
