// Holders against the game's own server, as machines use them.
#include "game/api/records/friend.h"
#include "game/data/master/tables/characters.h"
#include "game/data/player/api_response_reflector.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/screens/cards/growth/card_data_holder.h"
#include "game/screens/cards/memory_data_holder.h"
#include "game/screens/friends/friend_data_holder.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/screens/music/prepare/in_game_data_holder.h"
#include "testing/actions.h"
#include "testing/api_calls.h"
#include "testing/folder.h"

namespace Live {
namespace {
constexpr int kNotebook = 5000001, kExp = 100, kCard = 10101;

struct Holders : ApiWay {
  void SetUp() override {
    ApiWay::SetUp();
    GameManager::Instance();
    LogIn();
  }
  // Runs an action that calls the server, and returns the state to which its event has led.
  std::string Run(const std::string& action, const std::string& with = "") {
    const OneAction call(action, with, {}, {"successEvent", "errorEvent"});
    EXPECT_TRUE(Until([&] { return call.State() != "It"; })) << action << " hangs";
    return call.State();
  }
  PlayerData& Has() { return Player(); }
};

TEST_F(Holders, CardsGrowByMachines) {
  Give({{ItemType::Card, kCard, 3}});
  ASSERT_TRUE(Does(api->HomeLogin()));
  const auto cards = CardDataHolder::Instance();
  ASSERT_EQ(cards->CurrentSelectCard()->playerCard.CardNo, 1) << "the first one";

  cards->AddCurrentSelectStrengthenItemDataList(kNotebook, 12);
  EXPECT_EQ(cards->GetTotalExp(), 10 * kExp) << "no more than there are";
  cards->RemoveCurrentSelectStrengthenItemDataList(kNotebook);
  EXPECT_EQ(Run("LIVE_CardDataHolder_StrengthenCard"), "successEvent");
  EXPECT_EQ(cards->LastSelectCard()->playerCard.Exp, 0);
  EXPECT_EQ(cards->CurrentSelectCard()->playerCard.Exp, 9 * kExp);
  EXPECT_EQ(cards->GetCurrentSelectStrengthenItemDataSumCount(), 0);

  cards->AutoSelectSellCard(2, PlayerDataUtility::GetPlayerCardNoList());
  EXPECT_EQ(cards->materialCardNoList, (std::vector{6, 7})) << "the others stand in a unit";
  EXPECT_EQ(Run("LIVE_CardDataHolder_Sell"), "successEvent");
  EXPECT_TRUE(cards->materialCardNoList.empty());
  EXPECT_EQ(Has().CardList.size(), 6u);

  EXPECT_TRUE(player.read.empty());
  EXPECT_EQ(Run("LIVE_CardDataHolder_EvolveCard"), "errorEvent") << "there are no materials";
  EXPECT_EQ(player.read.size(), 1u);

  cards->SetCurrentSelectCard(2);
  cards->SetCurrentSelectCard(99);  // he has no such card
  cards->HoldData();
  EXPECT_EQ(cards->CurrentSelectCard()->playerCard.CardNo, 2);
}

TEST_F(Holders, EndWithTheirArea) {
  const struct {
    SceneMenuType scene;
    bool hasCards, hasDraw;
  } cases[] = {
      {SceneMenuType::Card, true, false}, {SceneMenuType::AnyType, true, true}, {SceneMenuType::Gacha, false, true}};
  for (const auto& [scene, hasCards, hasDraw] : cases) {
    CardDataHolder::Instance();
    GachaDataHolder::Instance();
    MemoryDataHolder::Instance();
    GameManager::Instance()->sceneMenuType = scene;
    CheckCategorySingletons();
    EXPECT_EQ(CardDataHolder::Exist(), hasCards) << NameOf(scene);
    EXPECT_EQ(GachaDataHolder::Exist(), hasDraw) << NameOf(scene);
    EXPECT_TRUE(MemoryDataHolder::Exist()) << NameOf(scene);
  }
}

TEST_F(Holders, EachCallerHearsHisOwnAnswer) {
  Give({{ItemType::Card, kCard, 2}});
  ASSERT_TRUE(Does(api->HomeLogin()));
  std::vector<std::string> heard;
  const auto hear = [&](const std::string& who) {
    return [&heard, who](bool isDone) { heard.push_back(who + (isDone ? " done" : " in vain")); };
  };
  const Ref<GameObject> here = GameObject::Make("Here"), gone = GameObject::Make("Gone");
  const auto cards = CardDataHolder::Instance();
  cards->EvolveCard(here, hear("evolving"));
  cards->materialCardNoList = {6};
  cards->SellCard(gone, hear("nobody"));
  cards->materialCardNoList = {7};
  cards->SellCard(here, hear("selling"));
  gone->Destroy();
  EXPECT_TRUE(Until([&] { return heard.size() == 2; }));
  EXPECT_EQ(heard, (std::vector<std::string>{"evolving in vain", "selling done"}));

  cards->EvolveCard(here, hear("the last"));
  CardDataHolder::RemoveInstance();
  EXPECT_TRUE(Until([&] { return heard.size() == 3; })) << "the holder has ended first";
  EXPECT_EQ(heard.back(), "the last in vain");
}

TEST_F(Holders, CardsAreChosenThatHelp) {
  using Cards = std::vector<PlayerCard>;
  const int best = MasterCardBaseUtility::FindMaxLevel(1), all = MasterCardExpUtility::GetExp(1, best);
  const auto choose = [&](const Cards& cards, int most) {
    Has().CardList = cards;
    Has().UnitList = {{.UnitNo = 1, .MainCardNoList = {5}}};
    CardDataHolder::RemoveInstance();
    CardDataHolder::Instance()->AutoSelectStrengthenCard(most, RarityBitFlg::N,
                                                         PlayerDataUtility::GetPlayerCardNoList());
    return CardDataHolder::Instance()->materialCardNoList;
  };
  const PlayerCard base{.CardNo = 1, .CardId = kCard, .Level = 1, .SkillLevel = 10};
  const auto other = [](int no) { return PlayerCard{.CardNo = no, .CardId = kCard, .Level = 1, .SkillLevel = 1}; };
  PlayerCard isProtected = other(4), evolved = other(6), grown = base, almost = base;
  isProtected.ProtectFlag = 1;
  evolved.CardId = MasterCardUtility::FetchMasterCard(kCard)->AfterEvolveId;
  grown.Exp = all;
  almost.Exp = all - 1;
  const Cards others{other(2), other(3), isProtected, other(5), evolved, other(7)};
  const auto with = [&](const PlayerCard& first) {
    Cards cards = others;
    cards.insert(cards.begin(), first);
    return cards;
  };
  EXPECT_EQ(choose(with(base), 9), (std::vector{2, 3, 7}));
  EXPECT_EQ(choose(with(base), 2), (std::vector{2, 3}));
  EXPECT_EQ(choose(with(almost), 9), std::vector{2});
  EXPECT_EQ(choose(with(grown), 9), std::vector<int>());
  EXPECT_TRUE(CardDataHolder::Instance()->IsMaxSelectStrengthenLevel());
}

TEST_F(Holders, UnitsAreEditedAndSaved) {
  const auto unit = MemoryDataHolder::Instance();
  EXPECT_EQ(unit->MainCurrentUnitCardNoList(), (std::vector{1, 2, 3, 4, 5}));
  EXPECT_FALSE(unit->IsEnableChangeUnitByCurrentUnitCardNoList()) << "nothing has changed";
  EXPECT_EQ(Run("LIVE_MemoryDataHolder_ChangeUnitByCurrentUnitCardNoList"), "errorEvent");
  unit->SetMainCurrentUnitCardNo(0, 3);
  EXPECT_EQ(unit->MainCurrentUnitCardNoList(), (std::vector{3, 2, 1, 4, 5})) << "they change places";
  unit->SetMainCurrentUnitCardNo(1, 0);
  EXPECT_FALSE(unit->IsEnableChangeUnitByCurrentUnitCardNoList()) << "a place is empty";
  unit->SetMainCurrentUnitCardNo(1, 2);
  EXPECT_EQ(Run("LIVE_MemoryDataHolder_ChangeUnitByCurrentUnitCardNoList"), "successEvent");
  EXPECT_EQ(PlayerDataUtility::GetMainCardNo(unit->currentUnitNo()), (std::vector{3, 2, 1, 4, 5}));
  const MasterCard* const centre = MasterCardUtility::FetchMasterCard(PlayerDataUtility::FindPlayerCardId(3));
  EXPECT_EQ(PlayerDataUtility::GetUnitCostumeId(unit->currentUnitNo()).at(0), centre->CostumeId);
}

TEST_F(Holders, FriendsChangeWhereTheyStand) {
  server::TestClient other(*game);
  other.Call(RequestFriendRequest{std::to_string(session->PlayerId())});
  const std::string who = std::to_string(other.id), with = R"("guestKey": ")" + who + '"';
  EXPECT_EQ(Run("LIVE_FriendDataHolder_LoadData"), "successEvent");
  const auto friends = FriendDataHolder::Instance();
  const auto status = [&] { return FriendStatusType(friends->FindGuestData(who)->Status); };
  const size_t count = friends->FriendList().size();
  EXPECT_EQ(status(), FriendStatusType::RequestToUser);
  for (const auto& [action, then] : {std::pair("FriendAccept", FriendStatusType::IsFriend),
                                     {"FriendFavorite", FriendStatusType::IsFavorite},
                                     {"FriendCancelFavorite", FriendStatusType::IsFriend},
                                     {"FriendRemove", FriendStatusType::NotFriend}}) {
    EXPECT_EQ(Run(std::string("LIVE_FriendDataHolder_") + action, with), "successEvent") << action;
    EXPECT_EQ(status(), then) << action;
  }
  EXPECT_EQ(friends->FriendList().size(), count);

  EXPECT_TRUE(player.read.empty());
  other.Call(RequestFriendRequest{std::to_string(session->PlayerId())});
  game->Change(session->PlayerId(), [](server::Player& me) {  // others take all places first
    for (int id = 100001; id <= 100020; ++id) me.Change<server::Friend>(id).Status = int(FriendStatusType::IsFriend);
  });
  EXPECT_EQ(Run("LIVE_FriendDataHolder_FriendAccept", with), "errorEvent");
  EXPECT_TRUE(player.HasRead("你的好友名單已經滿了")) << "the player has to know why";

  EXPECT_EQ(Run("LIVE_FriendDataHolder_GuestSearch", R"("searchKey": "0")"), "successEvent");
  EXPECT_TRUE(friends->SearchList().empty()) << "there is no such player";
}

TEST_F(Holders, GuestsAreThoseOfThePreparedLive) {
  const auto guests = InGameDataHolder::Instance();
  Session<BasicInGamePrepareData>().LivePlayId = kEasy;
  std::vector<size_t> heard;
  const auto hear = [&](bool isDone) { heard.push_back(isDone ? guests->GetGuestList().size() : 99); };
  guests->HoldData(guests, hear);
  Session<BasicInGamePrepareData>().LivePlayId = kEasy + 1;
  guests->HoldData(guests, hear);
  EXPECT_TRUE(Until([&] { return heard.size() == 2; })) << "both wait for the second one";
  EXPECT_EQ(heard[0], heard[1]);

  game->server.SetFaults(
      {.path = "/api/guest/summarylist", .times = 1, .answer = {{.headers = {{"result", "3180002"}}}}});
  Session<BasicInGamePrepareData>().LivePlayId = kEasy;
  const OneAction load("LIVE_InGameDataHolder_LoadData", "", {}, {"errorEvent"});
  EXPECT_TRUE(Until([&] { return load.State() == "errorEvent"; }));
  const OneAction count("LIVE_InGameDataHolder_GetGuestListCount", "", {"count"});
  EXPECT_EQ(count.State(), "Done") << "it does not ask again";
  EXPECT_EQ(count.Get<int>("count"), 0);
}

// ---- without a server

struct HolderActions : testing::Test {
  HolderActions() { tables.PutAll(); }
  ~HolderActions() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  const TestFolder folder;
  TestTables tables;
};

TEST_F(HolderActions, ChooseItemsThatRestoreStamina) {
  Api::ResponseHomeLogin login;
  login.PlayerInfo = {.PlayerId = 81, .Stamina = 7, .MaxStamina = 40};
  login.PlayerItemList = {
      {.ItemId = 2000001, .Count = 2}, {.ItemId = 1000001, .Count = 3}, {.ItemId = 10000001, .Count = 1}};
  ApiResponseReflector::SetParameter(login);
  const Ref<Machine> machine = RunMachine(R"({
    "variables": {"kinds": 0, "chosen": 0, "now": 0, "more": 0, "then": 0, "name": "", "uses": 0},
    "states": {"Choose": {"actions": [
      {"LIVE_ItemDataHolderActions_SetUpDataByType": {"ItemTypes": [1, 2], "isUseItemInitialize": true, "IsOwnCountNot0": true}},
      {"LIVE_ItemDataHolderActions_GetDataCount": {"DataCount": {"variable": "kinds"}}},
      {"LIVE_ItemDataHolderActions_UseItemCountCalc": {"DataIndex": 0, "AddCount": 5}},
      {"LIVE_ItemDataHolderActions_UseItemCountCalc": {"DataIndex": 1, "AddCount": 1}},
      {"LIVE_ItemDataHolderActions_UseItemCountCalc": {"DataIndex": 1, "AddCount": -2}},
      {"LIVE_ItemDataHolderActions_UseItemCountCalc": {"DataIndex": 2, "AddCount": 1}},
      {"LIVE_ItemDataHolderActions_GetCurrentSelectedItemCount": {"ItemCount": {"variable": "chosen"}}},
      {"LIVE_ItemDataHolderActions_GetDataByIndex": {"DataIndex": 0, "UseCount": {"variable": "uses"}}},
      {"LIVE_ItemDataHolderActions_GetRecoverStaminaData": {
        "NowStamina": {"variable": "now"}, "RecoverStamina": {"variable": "more"},
        "RecoveredStamina": {"variable": "then"}}}]}}})",
                                          "ItemDataHolder");
  const auto number = [&](const char* name) { return machine->Get(Id(std::string_view(name))).As<int>(); };
  EXPECT_EQ(number("kinds"), 2);
  EXPECT_EQ(number("uses"), 3) << "no more than there are";
  EXPECT_EQ(number("chosen"), 3) << "what is taken back does not count";
  EXPECT_EQ(number("more"), 3 * 40) << "each fills it";
  EXPECT_EQ(number("then"), number("now") + 120);
  machine->Object()->Destroy();
}

TEST_F(HolderActions, PassOverWhatIsNoItem) {
  const Ref<Machine> machine = RunMachine(R"({
    "variables": {"list": null, "count": 7}, "anywhere": {"Go": "Count"},
    "states": {"Rest": {}, "Count": {"actions": [
      {"LIVE_ItemDataHolderActions_SetUpData": {"DataArray": {"variable": "list"}}},
      {"LIVE_ItemDataHolderActions_ClearUseCount": {}},
      {"LIVE_ItemDataHolderActions_GetDataCount": {"DataCount": {"variable": "count"}}}]}}})",
                                          "ItemDataHolder");
  machine->Set("list", Value(Value::List{1, "two"}));
  machine->Send("Go");
  EXPECT_EQ(machine->Get("count").As<int>(), 0);
  machine->Object()->Destroy();
}

TEST_F(HolderActions, ListTheMembersOfATeam) {
  Api::ResponseHomeLogin login;
  login.PlayerCharacterList = {{.CharacterId = 4}, {.CharacterId = 2}};
  ApiResponseReflector::SetParameter(login);
  const int team = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(4)->TeamId;
  for (const auto& [asked, count] : {std::pair(0, 2), {team, 2}, {99, 0}}) {
    const Ref<Machine> machine = RunMachine(Format(R"({{
      "variables": {{"rows": null, "ids": null, "count": 0}},
      "states": {{"List": {{"actions": [
        {{"LIVE_MemberDataHolder_GetHasCharacterDataList": {{
          "teamId": {0}, "charaDataList": {{"variable": "rows"}}, "count": {{"variable": "count"}}}}}},
        {{"LIVE_MemberDataHolder_GetCharacterIdListByDataList": {{
          "charaDataList": {{"variable": "rows"}}, "idList": {{"variable": "ids"}}}}}}]}}}}}})",
                                                   asked));
    EXPECT_EQ(machine->Get("count").As<int>(), count) << asked;
    EXPECT_EQ(machine->Get("ids").As<std::vector<int>>().size(), size_t(count)) << asked;
    machine->Object()->Destroy();
  }
}
}  // namespace
}  // namespace Live
