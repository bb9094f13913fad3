// Actions of the song selection.
#include "engine/machine.h"
#include "game/app/flow/flow.h"
#include "game/screens/music/song_wheel.h"

using namespace engine;

namespace Live {
namespace {
class PlayChosenSong : public Action {
  FIELDS_OF(PlayChosenSong, Action, _songs)
  OwnerObject _songs;

  After OnEnter() override {
    Flow::Instance()->PlayLive(_songs.Get<SongWheel>()->ScoreName());
    return Finished;
  }
};
REGISTER(PlayChosenSong)
}  // namespace
}  // namespace Live
