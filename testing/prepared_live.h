// For tests: the choice of a song and a unit, without the screens on which a player makes it.
#pragma once

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/session.h"

namespace Live {
// A live of this chart. The unit is one of the player's.
inline void PrepareLive(std::string_view chart = "lemon_line_easy", int unitNo = 1) {
  BasicInGamePrepareData& prepared = Session<BasicInGamePrepareData>();
  prepared.SetMusicDataByMasterLivePlay(*MasterDataDatabase::FetchOne<&MasterLivePlay::MusicScoreResource>(chart));
  prepared.SetUnitData(unitNo);
}
}  // namespace Live
