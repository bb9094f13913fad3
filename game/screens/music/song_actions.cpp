// Actions of the song selection.
#include "engine/machine.h"
#include "game/app/flow/flow.h"
#include "game/screens/music/song_wheel.h"

using namespace engine;

namespace Live {
ACTION(PlayChosenSong, OwnerObject _songs) { Flow::Instance()->PlayLive(_songs.Get<SongWheel>()->ScoreName()); }
}  // namespace Live
