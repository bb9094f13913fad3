#include "game/data/master/tables/campaigns.h"

#include "tools/server/game/features/lives.h"
#include "tools/server/game/game.h"

namespace server {
static bool IsMeant(const MasterCampaign& campaign, const MasterMusic& song) {
  const auto condition = CampaignTargetCondition(campaign.TargetCondition);
  const bool isSong =
      condition == CampaignTargetCondition::All || campaign.TargetCondition == song.MusicCondition ||
      (condition == CampaignTargetCondition::OnlySpecificMusic && campaign.TargetMusicId == song.MusicId);
  const bool isAttribute =
      campaign.TargetAttribute < 1 || campaign.TargetAttribute > 3 || campaign.TargetAttribute == song.Attribute;
  return isSong && isAttribute;
}
double FactorOf(const Game& game, CampaignType type, const MasterMusic& song) {
  double factor = 1;
  for (const MasterCampaign& campaign : game.master.All<MasterCampaign>())
    if (campaign.CampaignType == int(type) && game.IsOn(campaign) && IsMeant(campaign, song))
      factor *= campaign.CampaignArgument / 100.;
  return factor;
}
bool IsRunning(const Game& game, CampaignType type, const MasterMusic& song) { return FactorOf(game, type, song) != 1; }

bool IsHappyHour(const Player& player) {
  const Game& game = player.game;
  // Groups have the letters A to I and J, by the last digit of the player's id.
  for (char group = 'A'; group <= 'J'; ++group) {
    if (game.master.Setting(Format("player_group_{0}_id", std::string(1, char(group | 0x20)))) != player.id % 10)
      continue;
    const auto* hours = game.master.One<&MasterHourEvent::PlayerGroup>(std::string(1, group));
    if (!hours || !game.IsOn(*hours)) return false;
    const int patterns[] = {hours->PatternId1, hours->PatternId2, hours->PatternId3, hours->PatternId4,
                            hours->PatternId5};
    const int pattern = patterns[(game.now - hours->StartTime) / (24 * 3600) % 5];
    const int hour = int((game.now + kZone) / 3600 % 24);
    return std::ranges::any_of(game.master.All<&MasterHourEventPattern::GroupPatternNum>(pattern),
                               [&](const auto* window) { return window->StartHour <= hour && hour < window->EndHour; });
  }
  return false;
}
}  // namespace server
