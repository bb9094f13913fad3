// What a preparation of a live holds as long as nothing is chosen.
#pragma once

#include "game/data/session/basic_in_game_prepare_data.h"

namespace Live {
// Who stands on a place, from 1 to 5.
BasicInGamePrepareData::CharacterUnitData UsualCharacter(int place);
void ResetData(BasicInGamePrepareData& live);  // forgets the song and the unit
}  // namespace Live
