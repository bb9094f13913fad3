// A live for who opens it from the command line, and has neither logged in nor chosen anything: the song by its name,
// played by the best card that there is of each idol.
#pragma once

#include "game/data/session/server_host.h"
#include "game/data/session/in_game_live_parameter.h"

namespace Live::InGame {
class Visit : public Component, public ServerHost {
 public:
  // `song` is the name of its notes, or the path of a chart of one's own, which counts like another song of its
  // difficulty. Without master data there is only that name.
  void Prepare(std::string song, std::function<void(InGameLiveParameter)> done);
};
}  // namespace Live::InGame
