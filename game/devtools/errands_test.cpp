#include "game/data/master/tables/items.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/saved_player.h"
#include "game/devtools/main_way.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "testing/played_game.h"

namespace Live {
namespace {
struct ErrandsTest : PlayedGame {
  template <class Work> static auto OnServer(Work work) {
    std::string result;
    harbor->game->Enter([&, player = SavedPlayer::PlayerId()](server::Game& game) { result = work(game.Get(player)); });
    return result;
  }
  static bool ComeHome() {
    if (!LogIn()) return false;
    GameManager::Instance()->ChangeScene("HomeScene");
    return Comes("HomeScene");
  }
  static std::string Held() {
    return OnServer([](server::Player& player) {
      std::string all = Format("{0} money, {1} stones", player.info.Money, player.Stones().TotalCoin);
      for (const Api::PlayerCard& card : player.All<Api::PlayerCard>()) all += "\n" + ToJson(card);
      for (const ItemDataList* list : Lists())
        for (const auto& item : *list)
          all += Format("\n{0}: {1}", item->ItemId, player.Count(item->ItemType, item->ItemId));
      return all;
    });
  }
  static std::string Shown() {
    const PlayerData& player = Player();
    std::string all = Format("{0} money, {1} stones", player.PlayerInfo.Money, player.PlayerCoinInfo.TotalCoin);
    std::vector<Api::PlayerCard> cards = player.CardList;
    std::ranges::sort(cards, {}, &Api::PlayerCard::CardNo);
    for (const Api::PlayerCard& card : cards) all += "\n" + ToJson(card);
    for (const ItemDataList* list : Lists())
      for (const auto& item : *list) all += Format("\n{0}: {1}", item->ItemId, item->Count);
    return all;
  }
  static std::array<const ItemDataList*, 3> Lists() {
    PlayerData& player = Player();
    return {&player.ItemList(), &player.StrengthenItemList(), &player.EvolveMaterialList()};
  }
};

// There is nothing to skip: the screen shows her until he has seen her, and then leads on.
TEST_F(ErrandsTest, ADrawOfOneNewURStopsNobody) {
  ASSERT_TRUE(LogIn());
  GachaDataHolder::Instance()->latestGachaResultData.emplace().LotResultList = {
      {.Type = int(ItemType::Card), .Id = 10701, .NewFlag = 1}};
  GameManager::Instance()->ChangeScene("GachaStagingScene");
  ASSERT_TRUE(Comes("GachaStagingScene"));
  EXPECT_EQ(Go({{"GachaStagingScene", "Skip"}, {"GachaResultScene"}}), "");
}

TEST_F(ErrandsTest, WhoEndsTheProgramBeforeTheAnswerHasPaidOnceAndLostNothing) {
  ASSERT_TRUE(LogIn());
  OnServer([](server::Player& rich) {
    for (int i = 0; i < 3; ++i) rich.Give({ItemType::Card, 10101, 1}), rich.Give({ItemType::Card, 20701, 1});
    rich.Give({ItemType::Money, 1, 50'000});
    rich.Give({ItemType::Strengthen, 5000001, 30});
    for (const int material : {6000101, 6000201, 6000301}) rich.Give({ItemType::EvolveMaterial, material, 20});
    for (const auto& food : rich.game.master.All<MasterItem>())
      if (food.ItemType == int(ItemType::StaminaRecovery)) rich.Give({food.ItemType, food.ItemId, 2});
    rich.Save();
    return "";
  });
  std::vector<MainWay::Errand> errands = MainWay::errands;
  errands.push_back(MainWay::recovery);
  for (const MainWay::Errand& errand : errands) {
    SCOPED_TRACE(errand.name);
    OnServer([](server::Player& tired) {
      tired.AddStamina(-tired.Stamina());
      tired.Save();
      return "";
    });
    PlayedGame::TearDown();
    PlayedGame::SetUp();
    ASSERT_TRUE(ComeHome());
    std::vector<AutoPlayer::Step> way = errand.way;
    const std::string place = way.back().place;
    for (const std::string& touch : errand.touches) way.push_back({place, touch});
    const AutoPlayer::Step paying = way.back();
    way.pop_back();
    ASSERT_EQ(Go(way), "");
    const std::string before = Held();
    EXPECT_EQ(Shown(), before);
    harbor->server.SetFaults({.path = "/api/", .cutAfter = 0});
    ASSERT_EQ(Go({paying}), "");
    ASSERT_TRUE(Until([&] { return Held() != before; }));
    const std::string after = Held();
    PlayedGame::TearDown();
    PlayedGame::SetUp();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Held(), after);
    EXPECT_EQ(Shown(), after);
  }
}
}  // namespace
}  // namespace Live
