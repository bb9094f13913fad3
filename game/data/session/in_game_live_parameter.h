// The parameters of the current live: the song, the unit and the mode. The code that opens a live sets them, usually
// from the player's choices, and all parts of the live read them.
#pragma once

#include "engine/log.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/framework/words.h"

namespace Live {
struct InGameLiveParameter : BasicInGamePrepareData {
  // A copy, so that choices for the next live do not affect this one.
  void LoadPrepareData(const BasicInGamePrepareData& prepared) {
    Assert(prepared.UnitData.UnitNo, "InGameLiveParameter : UnitData null");
    Assert(!prepared.characterUnitData.empty(), "InGameLiveParameter : characterUnitData null");
    static_cast<BasicInGamePrepareData&>(*this) = prepared;
  }
};

// Sizes of the five characters, for trials.
struct InGameDebugParameter {
  std::array<float, 5> CharacterHeadScale{}, CharacterBodyScale{};
};
}  // namespace Live
