// The game's main way: a new player comes home, plays a song, comes home again, where presents wait, and scouts. One
// who comes back also practises, plays at the festival and logs in once more.
#pragma once

#include "game/devtools/auto_player.h"

namespace Live {
// Goes the way, reports it in the outcome of the program, and ends the program. It fails when the way does not lead on,
// and when the account does not hold what was won.
class MainWay : public AutoPlayer {
 public:
  static void Begin();

  void Start() override;
  void OnApplicationQuit() override;

 private:
  Task Run();
  Task PlaySong(std::vector<Step> way);  // to the choice of songs
  Task ReadEpisode();
  Task TakePresents();  // among them the reward of a mission that the song has cleared
  Task Scout();         // if he can pay
  Task Practise();      // if he has what a card can learn from
  Task VisitFestival();
  Task LogInAgain();  // the server has to tell what the game has told before
  std::string outcome_ = "the time was over";
};
}  // namespace Live
