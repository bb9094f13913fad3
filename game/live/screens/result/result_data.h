// What the pages of the result show: the live, the answer of the server that has counted it, and the player's data from
// before that.
#pragma once

#include <map>

#include "game/api/records/live_play.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/session/in_game_live_parameter.h"

namespace Live::InGame {
using namespace engine;

struct ResultData {
  InGameLiveParameter live;
  InGameData play;
  Api::ResponseLivePlayFinish answer;
  bool isRehearsal = false;      // only the score counts, or not even that
  bool isMarathonEvent = false;  // the live has earned something for an event

  Api::PlayerInfo playerBefore;
  Api::PlayerLivePlay bestBefore;                                           // of this song
  std::map<int, std::vector<Api::PlayerMemberRelation>> friendshipsBefore;  // by idol
  EventPrepareData eventBefore;
};
}  // namespace Live::InGame
