// Lives: their costs, scores and rewards.
#pragma once

#include "game/api/records/live_play.h"
#include "game/data/master/tables/songs.h"
#include "tools/server/game/player.h"

namespace server {
// The live that the player has started. There is only one at a time.
struct RunningLive {
  int Player = 0;
  int LivePlayId = 0;  // 0: none
  int IsRehearsal = 0;
  int CostRate = 0;  // factor for the cost, in stamina or event items, and for the rewards
  int Continues = 0;
  int Guest = 0;  // 0: nobody
  std::vector<int> Cards, Subs;
  int64_t StartTime = 0;
  FIELDS(RunningLive, Player, LivePlayId, IsRehearsal, CostRate, Continues, Guest, Cards, Subs, StartTime)
};

struct Performance {
  const MasterLivePlay& play;
  const MasterMusic& song;
  const RunningLive& live;
  int score = 0, combo = 0;
  int scoreRank = 0, comboRank = 0;  // 0: none, 1: C, 2: B, 3: A, 4: S
  bool hasFever = false;
};

// ---- campaigns and happy hours

bool IsRunning(const Game& game, CampaignType type, const MasterMusic& song);
double FactorOf(const Game& game, CampaignType type, const MasterMusic& song);  // factor for the rewards
bool IsHappyHour(const Player& player);

// ---- score and gifts

// The highest score that is possible with these cards.
int64_t MostPoints(Player& player, const MasterLivePlay& play, const RunningLive& live);
// A share that the limit breaks of the unit add, of money for one.
double LimitBreakBonus(Player& player, const RunningLive& live, int MasterLimitBreakTable::*rate);
// Draws the rewards of a live besides money and experience.
std::vector<Thing> DrawGifts(Player& player, const Performance& performance);
// The points and items for the current festival.
void AddFestival(Player& player, const Performance& performance, ResponseLivePlayFinish& answer);
void AddFestival(Player& player, ResponseLivePlayMusicList& answer);
// The cost of an event's song in items. Other songs cost stamina.
void PayFestival(Player& player, const MasterMusic& song, int count);
}  // namespace server
