// The live that is being played: the song, the unit, and how. Whoever opens a live fills this record, most often with
// what the player has prepared, and everything in the live reads it.
#pragma once

#include "engine/log.h"
#include "game/data/session/basic_in_game_prepare_data.h"

namespace Live {
struct InGameLiveParameter : BasicInGamePrepareData {
  // A copy: what is prepared next does not reach the live.
  void LoadPrepareData(const BasicInGamePrepareData& prepared) {
    Assert(prepared.UnitData.UnitNo, "InGameLiveParameter : UnitData null");
    Assert(!prepared.characterUnitData.empty(), "InGameLiveParameter : characterUnitData null");
    static_cast<BasicInGamePrepareData&>(*this) = prepared;
  }
};
}  // namespace Live
