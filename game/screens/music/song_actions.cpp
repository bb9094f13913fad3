// Actions of the song selection.
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/data/session/data_manager.h"
#include "game/screens/music/song_wheel.h"

using namespace engine;

namespace Live {
ACTION(PlayChosenSong, OwnerObject _songs) {
  DataManager::Instance()->InGamePrepareData.ScoreResource = _songs.Get<SongWheel>()->ScoreName();
  GameManager::Instance()->ChangeScene("Master");
}
}  // namespace Live
