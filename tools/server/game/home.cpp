// The login, whose answer contains all data of the player, and the home screen.
#include "tools/server/game/home.h"

#include "game/api/records/data/lives.h"
#include "game/data/master/tables/campaigns.h"
#include "game/data/master/tables/marathon_events.h"
#include "game/data/master/tables/shop.h"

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

// ---- news from content/news.json

struct InBothLanguages {
  std::string tw, ja;
  FIELDS(InBothLanguages, tw, ja)
};
struct News {
  int id = 0;
  std::string when;  // "always", "festival", "pick-up"
  int jump = 0;      // the screen that its banner opens; 0: no banner
  std::string option;
  InBothLanguages title, ticker, text;
  FIELDS(News, id, when, jump, option, title, ticker, text)
};
struct AllNews {
  std::vector<News> news;
  FIELDS(AllNews, news)
};

// The start time of the event that the news is about; 0: it is not running. Monthly events are news each time.
static int64_t BeginOf(const Game& game, const News& news) {
  if (news.when == "festival") {
    for (const MasterMarathonConfig& event : game.master.All<MasterMarathonConfig>())
      if (event.StartTime <= game.now && game.now < event.PlayEndTime) return event.StartTime;
    return 0;
  }
  if (news.when != "pick-up") return 1;
  for (const MasterGacha& gacha : game.master.All<MasterGacha>())
    if (gacha.GachaType == int(GachaType::Event) && gacha.StartTime <= game.now && game.now < gacha.EndTime)
      return gacha.StartTime;
  return 0;
}

static ResponseHomeInformation Information(Player& player, const RequestHomeInformation& request) {
  const Game& game = player.game;
  ResponseHomeInformation answer{
      .BannerList{std::in_place}, .PopupNewsList{std::in_place}, .TickerNewsList{std::in_place}};
  const bool isJapanese = request.Language == 0;
  const auto say = [&](const InBothLanguages& text) {
    std::string said = isJapanese ? text.ja : text.tw;
    std::ranges::replace(said, '|', '\n');  // '|' is a line break in all texts of the game
    return said;
  };
  AllNews all;
  if (game.News().empty() || !FromJson(game.News(), all, "news.json")) return answer;
  for (const News& news : all.news) {
    const int64_t begin = BeginOf(game, news);
    if (!begin) continue;
    answer.TickerNewsList->push_back(say(news.ticker));
    answer.PopupNewsList->push_back({int(begin / 3600 * 10) + news.id, say(news.title), say(news.text)});
    if (news.jump)
      answer.BannerList->push_back({Format("{0}news_{1}_{2:00}.png", game.Banners(), isJapanese ? "jp" : "tw", news.id),
                                    news.jump, news.option});
  }
  return answer;
}

static ResponseHomeCheck CheckScene(Player&, const RequestHomeCheck&) { return {}; }

static const Endpoints endpoints(Login, Access, Information, CheckScene);
}  // namespace server
