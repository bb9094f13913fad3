// Prepares a live that no screen has prepared, like that of the command line: the song by its name, and the player's
// first unit. Without a login that is one with the best card of each idol.
#pragma once

#include "engine/engine.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/framework/words.h"

namespace Live::InGame {
class Visit : public Component {
 public:
  // `song` is the name of its notes, the number of a live play, or the path of a chart of one's own: that is scored
  // like another song of its difficulty. Without master data there is only that name.
  // Calls `show` at once with the data of earlier runs, and again when everything is ready.
  void Prepare(std::string song, std::function<void(const InGameLiveParameter& live, bool isReady)> show);
};
}  // namespace Live::InGame
