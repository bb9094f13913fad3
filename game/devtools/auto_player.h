// A player who goes through the game by himself, with a finger and the back key:
//
//   co_await player->Go({{"HomeScene", "Live"}, {"MusicSelectScene", "PlayButton"}, {"GuestSelectScene"}});
//
// A step is a scene or a popup, and what is touched there: a button, by the event that it sends or by its object, with
// as much of the path as it takes; the first cell of a list, by the list; or "back", the key. The last step here only
// has to be reached. What every player meets on the way, like news, gifts and downloads, he deals with by habit;
// auto_player.cpp has the list.
#pragma once

#include "engine/button.h"
#include "engine/engine.h"

namespace Live {
using namespace engine;

class AutoPlayer : public Component {
 public:
  struct Step {
    std::string place, touch = {};
  };
  // Raises an exception when the player does not get on, which names the screen and the reason.
  Task Go(std::vector<Step> way);
  bool takesLessons = false;  // a new player also plays the first live and the first evolution
  // When the connection has failed, he takes the other try that the game offers. If there is none, or a new day has
  // begun, he goes to the title, and his way ends with BackAtTitle.
  bool triesAgain = false;
  struct BackAtTitle : std::runtime_error {
    using runtime_error::runtime_error;
  };
  void Awake() override;
  void Update() override;

 protected:
  bool Touch(const std::string& what);  // false: it is not there, or cannot be touched now
  // Ends when the game has been at rest for so long. A busy machine may need minutes for what he has begun.
  Task Rest(float seconds);
  Task Await(std::function<bool()> holds);  // and answers to failures meanwhile

 private:
  void ActByHabit(bool isPopup, bool isElsewhere);
  bool HasFailure();     // true: he tries again; an exception if he cannot
  Ref<Button> pressed_;  // until it has clicked
  std::string place_;    // where he is since
  double since_ = 0;
  size_t touches_ = 0;  // that he has made there by habit
};
}  // namespace Live
