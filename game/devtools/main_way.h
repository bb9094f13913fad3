// The game's main way: a new player comes home, plays a song, comes home again, where presents wait, and scouts. One
// who comes back also plays at the festival, lets his cards grow, shops, meets friends and logs in once more.
#pragma once

#include "game/devtools/auto_player.h"

namespace Live {
// Goes the way, reports it in the outcome of the program, and ends the program. It fails when the way does not lead on,
// and when the account does not hold what was won.
class MainWay : public AutoPlayer {
 public:
  static void Begin();

  // What a player does with his earnings, on screens where one thing becomes another.
  struct Errand {
    const char* name;  // what he has done then
    std::vector<Step> way;
    std::vector<std::string> touches;  // as far as they are possible; the last one pays
  };
  static const std::vector<Errand> errands;
  static const Errand recovery;  // of stamina, with stones

  void Start() override;
  void OnApplicationQuit() override;

 private:
  Task Run();
  Task Day();
  Task PlaySong(std::vector<Step> way);  // to the choice of songs, and back to where it begins
  Task ReadEpisode();                    // the next one
  Task TakePresents(bool isNew);         // those of a new player have the reward of a mission that the song has cleared
  Task Scout(bool isForPoints);          // if he can pay; the points are those for playing with others
  Task Do(Errand errand);
  Task AcceptFriends();
  Task VisitFestival();
  Task LogInAgain();  // the server has to tell what the game has told before
  std::string outcome_ = "the time was over";
};
}  // namespace Live
