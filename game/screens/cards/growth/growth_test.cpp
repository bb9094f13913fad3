#include <gtest/gtest.h>

#include <algorithm>

#include "game/api/records/card.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/saved_player.h"
#include "game/screens/cards/growth/card_data_holder.h"
#include "game/screens/cards/growth/practice_screen.h"
#include "testing/played_game.h"

namespace Live {
namespace {
using PlayerDataUtility::FindPlayerCard;

struct GrowthTest : PlayedGame {
  void SetUp() override {
    PlayedGame::SetUp();
    ASSERT_TRUE(LogIn());
    const int player = SavedPlayer::PlayerId();
    harbor->game->Enter([&](server::Game& game) {
      server::Player& rich = game.Get(player);
      for (const int card : {10101, 10101, 20701, 20701, 20701}) rich.Give({ItemType::Card, card, 1});
      rich.Give({ItemType::Strengthen, 5000001, 30});
      rich.Give({ItemType::EvolveMaterial, 6000101, 5});
      rich.Save();
    });
    PlayedGame::TearDown();
    PlayedGame::SetUp();
    ASSERT_TRUE(LogIn());
  }
  static bool Open(const char* scene) {
    GameManager::Instance()->ChangeScene(scene);
    return Comes(scene);
  }
  static Ref<Button> On(const char* name) { return World::Find("View")->GetBelow(name)->Get<Button>(); }
  // The player's cards of a kind, by their numbers; the oldest first.
  static std::vector<int> Own(int cardId) {
    std::vector<int> numbers;
    for (const Api::PlayerCard& card : PlayerDataUtility::GetPlayerCardList())
      if (card.CardId == cardId) numbers.push_back(card.CardNo);
    std::ranges::sort(numbers);
    return numbers;
  }
};

TEST_F(GrowthTest, PracticeUsesOnlyWhatWasChosen) {
  const int base = Own(20701)[0], inTeam = Own(10101)[0], free = Own(10101)[1];
  const int items = PlayerDataUtility::FindMasterStrengthenItem(5000001)->Count;
  CardDataHolder::Instance()->SetCurrentSelectCard(base);
  ASSERT_TRUE(Open("CardReinforceScene"));
  const Ref<CardDataHolder> cards = CardDataHolder::Instance();
  ASSERT_EQ(cards->CurrentSelectCard()->playerCard.CardNo, base);
  EXPECT_FALSE(On("Start")->isUsable);
  const Ref<ItemCounter> item = World::Find("Item1")->Get<ItemCounter>();
  for (int i = 0; i < 25; ++i) item->Changed(1);
  EXPECT_EQ(cards->GetCurrentSelectStrengthenItemDataSumCount(), 20) << "no more go into one practice";
  On("Cards")->Object()->Get<Toggle>()->SetOn(true);
  const std::vector<int> candidates = Materials::NumbersOf(World::Find<MaterialList>()->DataSortList());
  EXPECT_FALSE(std::ranges::count(candidates, inTeam)) << "a card of a team cannot be given away";
  EXPECT_FALSE(std::ranges::count(candidates, base));
  EXPECT_FALSE(Materials::Flip(CardPair(*FindPlayerCard(inTeam)), 20));
  for (int i = 0; i < 15; ++i) item->Changed(-1);
  EXPECT_TRUE(Materials::Flip(CardPair(*FindPlayerCard(free)), 20));
  On("Start")->Clicked();
  On("Start")->Clicked();
  ASSERT_TRUE(Until([] { return World::Find<PracticeResult>(); }));
  EXPECT_GT(FindPlayerCard(base)->Level, 1);
  EXPECT_FALSE(FindPlayerCard(free));
  EXPECT_EQ(PlayerDataUtility::FindMasterStrengthenItem(5000001)->Count, items - 5);
}

TEST_F(GrowthTest, EvolutionNeedsItsMaterials) {
  const int card = Own(10101).back(), materials = PlayerDataUtility::FindPlayerEvolveMaterial(6000101)->Count;
  CardDataHolder::Instance()->SetCurrentSelectCard(Own(20701)[0]);
  ASSERT_TRUE(Open("CardEvolveScene"));
  EXPECT_FALSE(On("Evolve")->isUsable) << "the materials for this one are missing";
  CardDataHolder::Instance()->SetCurrentSelectCard(card);
  ASSERT_TRUE(Open("CardListScene") && Open("CardEvolveScene"));
  ASSERT_TRUE(On("Evolve")->isUsable);
  On("Evolve")->Clicked();
  ASSERT_TRUE(Until([=] { return FindPlayerCard(card)->CardId == 10201; }));
  EXPECT_EQ(PlayerDataUtility::FindPlayerEvolveMaterial(6000101)->Count, materials - 5);
}

TEST_F(GrowthTest, CopiesBreakTheLimitsOfACard) {
  const std::vector<int> copies = Own(20701);
  CardDataHolder::Instance()->SetCurrentSelectCard(copies[0]);
  ASSERT_TRUE(Open("CardLimitBreakScene"));
  const Ref<MaterialList> list = World::Find<MaterialList>();
  EXPECT_EQ(list->DataSortList().size(), copies.size() - 1);
  EXPECT_FALSE(On("Break")->isUsable);
  list->NormalTapAction(list->CellList()[0]);
  const int chosen = CardDataHolder::Instance()->materialCardNoList.at(0);
  for (int Api::PlayerCard::*const growth : {&Api::PlayerCard::Level, &Api::PlayerCard::EvolveFlag}) {
    int& value = (*std::ranges::find(Player().CardList, chosen, &Api::PlayerCard::CardNo)).*growth;
    const int before = std::exchange(value, 9);
    On("Break")->Clicked();
    ASSERT_TRUE(Until([] { return World::Find<CommonPopup>() && !World::Find<CommonPopup>()->IsBusy(); }))
        << "nobody asks about a copy that has grown";
    World::Find<CommonPopup>()->OnBackKey();
    ASSERT_TRUE(Until([] { return !World::Find<CommonPopup>(); }));
    value = before;
  }
  On("Break")->Clicked();
  On("Break")->Clicked();
  ASSERT_TRUE(Until([&] { return FindPlayerCard(copies[0])->LimitBreak == 1; }));
  EXPECT_EQ(std::ranges::count(Own(20701), chosen), 0);
  EXPECT_EQ(Own(20701).size(), copies.size() - 1);
}

TEST_F(GrowthTest, NoCardThatIsNeededIsSold) {
  const int inTeam = Own(10101)[0], free = Own(10101)[1], locked = Own(20701)[0], money = Player().PlayerInfo.Money;
  CardPair grown(*FindPlayerCard(free));
  grown.playerCard.Level = 2;
  EXPECT_EQ(Materials::NumbersOf({grown, CardPair(*FindPlayerCard(inTeam))}), (std::vector{inTeam, free}));
  ASSERT_TRUE(Until([task = GameManager::Instance()->StartTask(ApiCallManager::Instance()->CardProtect({locked}, {}))] {
    return task.IsOver();
  }));
  ASSERT_TRUE(Open("CardSellScene"));
  const Ref<CardAlbum> album = World::Find<CardAlbum>();
  const auto tap = [&](int cardNo) {
    for (const Ref<AlbumCell>& cell : album->CellList())
      if (const CardPair* card = album->GetDataByCell(cell); card && card->playerCard.CardNo == cardNo)
        return album->NormalTapAction(cell);
  };
  for (const int card : {inTeam, locked, free}) tap(card);
  ASSERT_EQ(CardDataHolder::Instance()->materialCardNoList, std::vector{free});
  const Ref<GameObject> notice = GameSystem::Instance()->NotificationBar()->Object()->Child("Banner");
  EXPECT_TRUE(Until([&] { return notice->Child("Message")->Get<Text>()->text == TextOf("Cards.Locked"); }));
  On("Sell")->Clicked();
  ASSERT_TRUE(Until([&] { return Player().PlayerInfo.Money > money; }));
  EXPECT_EQ(Player().PlayerInfo.Money, money + 100);
  EXPECT_EQ(std::ranges::count(Own(10101), free), 0);
}
}  // namespace
}  // namespace Live
