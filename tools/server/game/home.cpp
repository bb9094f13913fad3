// The login, which hands out all that the player has, and the home screen.
#include "tools/server/game/home.h"

#include "game/api/records/data/lives.h"
#include "game/data/master/tables/campaigns.h"

namespace server {
static std::vector<CampaignSchedule> Campaigns(const Game& game) {
  std::vector<CampaignSchedule> running;
  for (const MasterCampaign& campaign : game.master.All<MasterCampaign>())
    if (campaign.StartTime <= game.now && game.now < campaign.EndTime)
      running.push_back({.CampaignId = campaign.CampaignId,
                         .CampaignType = campaign.CampaignType,
                         .TargetCondition = campaign.TargetCondition,
                         .TargetMusicId = campaign.TargetMusicId,
                         .TargetAttribute = campaign.TargetAttribute,
                         .StartTime = campaign.StartTime,
                         .EndTime = campaign.EndTime});
  return running;
}

static ResponseHomeLogin Login(Player& player, const RequestHomeLogin&) {
  ResponseHomeLogin answer;
  player.Unlock();
  for (const auto add : AtLogin::All()) add(player, answer);
  player.state.LastLogin = player.game.now;
  answer.PlayerMainStoryList = player.All<PlayerMainStory>().List();
  answer.PlayerCharacterStoryList = player.All<PlayerCharacterStory>().List();
  answer.PlayerEventStoryList = player.All<PlayerEventStory>().List();
  answer.PlayerCardList = player.All<PlayerCard>().List();
  answer.PlayerUnitList = player.All<PlayerUnit>().List();
  answer.PlayerStrengthenItemList = player.All<PlayerStrengthenItem>().List();
  answer.PlayerEvolveMaterialList = player.All<PlayerEvolveMaterial>().List();
  answer.PlayerItemList = player.All<PlayerItem>().List();
  answer.CampaignSchedule = Campaigns(player.game);
  answer.PlayerTitleCount = int(player.All<OwnedTitle>().size());
  answer.LivePlayNewFlag = std::ranges::any_of(player.All<PlayerLivePlay>(), &PlayerLivePlay::NewFlag);
  answer.PlayerCostumeClosetList = player.All<PlayerCostumeList>().List();
  answer.PlayerCharacterList = player.All<PlayerCharacter>().List();
  answer.PlayerCharacterFriendshipList = player.All<PlayerCharacterFriendship>().List();
  return answer;
}

static ResponseHomeAccess Access(Player& player, const RequestHomeAccess&) {
  ResponseHomeAccess answer{.PlayerBadgeInfo{std::in_place}};
  for (const auto add : AtHome::All()) add(player, answer);
  return answer;
}

static ResponseHomeInformation Information(Player&, const RequestHomeInformation&) { return {}; }
static ResponseHomeCheck CheckScene(Player&, const RequestHomeCheck&) { return {}; }

static const Endpoints endpoints(Login, Access, Information, CheckScene);
}  // namespace server
