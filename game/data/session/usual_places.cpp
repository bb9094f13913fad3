/*
 * Puts a live preparation back to its starting values. ResetData copies the members of the song
 * and unit from a default object, sets fixed resources, and lets UsualCharacter fill places 1 to
 * 5.
 */
#include "game/data/session/usual_places.h"

namespace Live {
BasicInGamePrepareData::CharacterUnitData UsualCharacter(int place) {
  constexpr int resources[] = {113, 112, 114, 111, 115};
  // Place 1 reads resources[0], which is 113; 0 or 6 gives a default unit.
  if (place < 1 || place > int(std::size(resources))) return {};
  return {.resourcesCharacterId = resources[place - 1], .costumeId = 30010000};
}

void ResetData(BasicInGamePrepareData& live) {
  using Data = BasicInGamePrepareData;
  const Data fresh;
  const auto renew = [&](auto... members) { ((live.*members = fresh.*members), ...); };
  renew(&Data::LivePlayId, &Data::MusicId, &Data::StageId, &Data::Difficulty, &Data::MusicDifficulty, &Data::StageType,
        &Data::InGameType, &Data::UnitData);
  live.DanceResource = live.ScoreResource = "6";
  live.subCardNoList.assign(10, 0);
  live.characterUnitData.clear();
  for (int place = 1; place <= 5; ++place) live.characterUnitData.push_back(UsualCharacter(place));
}
}  // namespace Live
