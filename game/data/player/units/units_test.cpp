#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_costumes.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/event_prepare_data.h"
#include "game/ui/lists/fsm_views.h"
#include "testing/actions.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
// A player with the first cards of three idols, each with two dresses. All have the first one, one has the second.
struct Units : testing::Test {
  static constexpr int kCards[] = {10101, 20101, 30101}, kSecondDress = 100002;
  void SetUp() override {
    tables.PutAll();
    for (int i = 0; i < 3; ++i) {
      player.CardList.push_back({.CardNo = i + 1, .CardId = kCards[i], .Level = 1, .SkillLevel = 1});
      player.CharacterList.push_back({.CharacterId = i + 1, .CostumeIdList = {(i + 1) * 100'000 + 1}});
    }
    player.CharacterList[0].CostumeIdList.push_back(kSecondDress);
  }
  void TearDown() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  TestTables tables;
  PlayerData& player = Player();
};

TEST_F(Units, WearWhatAllHave) {
  using enum CostumeAutoSelectPriority;
  using Costumes = std::vector<int>;
  const Costumes first{100001, 200001, 300001}, mixed{kSecondDress, 200001, 300001};
  const struct {
    CostumeAutoSelectPriority wish;
    Costumes worn, then;
    bool isAll;
  } cases[] = {{MatchCenter, {100001, 0, 0}, first, true},
               {MatchCenter, mixed, mixed, false},  // nobody else has it
               {RandomSame, mixed, first, true},
               {MatchMainCard, {0, 0, 0}, first, true},
               {NONE, mixed, mixed, false}};
  for (const auto& [wish, worn, then, isAll] : cases) {
    Api::PlayerUnit unit{.MainCardNoList = {1, 2, 3}, .CostumeIdList = worn};
    EXPECT_EQ(UnitUtility::ChooseCostumes(unit, wish), isAll) << NameOf(wish);
    EXPECT_EQ(unit.CostumeIdList, then) << NameOf(wish);
  }
  Api::PlayerUnit withGap{.MainCardNoList = {0, 2}, .CostumeIdList = {7, 0}};
  EXPECT_FALSE(UnitUtility::ChooseCostumes(withGap, MatchMainCard));
  EXPECT_EQ(withGap.CostumeIdList, (Costumes{7, 200001}));
}

TEST_F(Units, AreChosenFromRowsWithTheirCards) {
  const Ref<Machine> machine = RunMachine(R"({
    "variables": [{"name": "rows"}, {"name": "count"}, {"name": "tint", "value": "lemon"}, {"name": "no"},
                  {"name": "life"}, {"name": "name"}],
    "states": [
      {"name": "List", "on": [{"event": "Read", "to": "Read"}], "actions": [
        {"is": "LIVE_FsmCardCommonData_CreateCardDataList", "with": {
          "ignoreNoList": [2], "priority": "Get", "descendingOrder": true, "datas": [{"variable": "tint"}],
          "count": {"variable": "count"}, "dataList": {"variable": "rows"}}}]},
      {"name": "Read", "on": [{"event": "Read", "to": "Read"}], "actions": [
        {"is": "LIVE_FsmCardCommonData_GetCardData", "with": {
          "dataList": {"variable": "rows"}, "arrayIndex": 0, "CardNo": {"variable": "no"}}},
        {"is": "LIVE_FsmCardCommonData_GetCardParameter", "with": {
          "dataList": {"variable": "rows"}, "arrayIndex": 1, "lifeParam": {"variable": "life"}}}]}]})");
  EXPECT_EQ(machine->Get("count").As<int>(), 2);
  machine->Send("Read");
  EXPECT_EQ(machine->Get("no").As<int>(), 3) << "the newest one comes first";
  const auto values = PlayerDataUtility::GetCardParam(player.CardList[0], true, AttributeType::NONE);
  EXPECT_EQ(machine->Get("life").As<int>(), values[size_t(CardParameterType::Life)]);
  const auto rows = machine->Get("rows").As<std::vector<VX::CommonRow>>();
  EXPECT_FALSE(rows.at(0)->dic.GetValue("CardParameter").IsNone());

  player.CardList = {{.CardNo = 1, .CardId = kCards[1]}};
  machine->Send("Read");
  EXPECT_EQ(machine->Get("no").As<int>(), 3) << "she has sold the card, so nothing changes";
  machine->Object()->Destroy();
}

TEST_F(Units, KnowWhatTheirLiveCosts) {
  BasicInGamePrepareData& live = Session<BasicInGamePrepareData>();
  live.LivePlayId = 20110001;
  Session<EventPrepareData>().EventItemCount = 100;
  const auto read = [] {
    const OneAction read("DataManager_InGamePrepareData_GetMusicData", "", {"useStamina", "resultStamina"});
    return std::pair(read.Get<int>("useStamina"), read.Get<int>("resultStamina"));
  };
  const int cost = read().first;
  EXPECT_GT(cost, 0);
  EXPECT_EQ(read().second, -cost) << "the player has no stamina";
  live.CostRate = CostRateType::Quadruple;
  live.StageType = MusicCategory::Event;
  EXPECT_EQ(read(), std::pair(4 * cost, 100 - 4 * cost));
  live.SelectedLivePlayOption = LivePlayOptionMode::Rehearsal;
  EXPECT_EQ(read(), std::pair(0, 100));
}
}  // namespace
}  // namespace Live
