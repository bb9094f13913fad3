// A live that was played, and what it is worth.
#pragma once

#include "game/api/records/live_play.h"
#include "game/data/master/tables/songs.h"
#include "tools/server/game/player.h"

namespace server {
// From its start on. A player has one at a time.
struct RunningLive {
  int Player = 0;
  int LivePlayId = 0;  // 0: none
  int IsRehearsal = 0;
  int CostRate = 0;  // of stamina or event items, and of what is won
  int Continues = 0;
  int Guest = 0;  // 0: nobody
  std::vector<int> Cards, Subs;
  FIELDS(RunningLive, Player, LivePlayId, IsRehearsal, CostRate, Continues, Guest, Cards, Subs)
};

struct Performance {
  const MasterLivePlay& play;
  const MasterMusic& song;
  const RunningLive& live;
  int score = 0, combo = 0;
  int scoreRank = 0, comboRank = 0;  // 0 none, C, B, A, 4: S
  bool hasFever = false;
};

// ---- campaigns and happy hours

bool IsRunning(const Game& game, CampaignType type, const MasterMusic& song);
double FactorOf(const Game& game, CampaignType type, const MasterMusic& song);  // 2: twice as much
bool IsHappyHour(const Player& player);

// ---- score and gifts

// Nobody gets more points with these cards, however well he plays.
int64_t MostPoints(Player& player, const MasterLivePlay& play, const RunningLive& live);
// A share that the limit breaks of the unit add, of money for one.
double LimitBreakBonus(Player& player, const RunningLive& live, int MasterLimitBreakTable::*rate);
// Draws what the live gives besides money and experience.
std::vector<Thing> DrawGifts(Player& player, const Performance& performance);
// Points and items of the festival that is on.
void AddFestival(Player& player, const Performance& performance, ResponseLivePlayFinish& answer);
void AddFestival(Player& player, ResponseLivePlayMusicList& answer);
// What an event's song costs; others cost stamina.
void PayFestival(Player& player, const MasterMusic& song, int count);
}  // namespace server
