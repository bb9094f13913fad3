#include "game/data/session/live_choices.h"

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"

namespace Live {
void LeadToSong(int livePlayId) {
  const auto* const live = MasterDataDatabase::FetchOne<&MasterLivePlay::LivePlayId>(livePlayId);
  if (!live) return;
  LeadTo<SongChoice>(live->MusicId);
  LeadTo<SongDifficulty>(DifficultyType(live->Difficulty));
  LeadTo<SongTab>(0);
}
}  // namespace Live
