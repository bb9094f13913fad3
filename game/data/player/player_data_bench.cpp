// A player with 2,000 cards. Goals: 5 ms for a filtered and sorted list, 50 ms for a unit that forms itself, 50 ms to
// take in the answer of a login, also of the first one on a device, which writes a flag for each story and idol, and
// 0.2 ms for a machine to enter a state with 50 actions that read the values of a screen.
#include <benchmark/benchmark.h>

#include "game/api/records/home.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/items.h"
#include "game/data/player/api_response_reflector.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_utility.h"
#include "game/data/settings/local_data_manager.h"
#include "testing/actions.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
Api::ResponseHomeLogin Login() {
  Api::ResponseHomeLogin login;
  login.PlayerInfo = {.PlayerId = 81, .Name = "星の歌", .Level = 99, .Money = 1234567};
  const auto& cards = MasterDataDatabase::FetchAll<MasterCard>();
  login.PlayerCardList.emplace();
  for (int i = 1; i <= 2000; ++i)
    login.PlayerCardList->push_back(
        {i, cards[size_t(i) * 7 % cards.size()].CardId, 1 + i % 40, i * 37, 1 + i % 9, i % 2, i % 4, i % 3 == 0});
  login.PlayerUnitList = {{.UnitNo = 1, .MainCardNoList = {1, 2, 3, 4, 5}, .CostumeIdList = {0, 0, 0, 0, 0}}};
  login.PlayerItemList.emplace();
  for (const MasterItem& item : MasterDataDatabase::FetchAll<MasterItem>())
    login.PlayerItemList->push_back({item.ItemId, 3});
  login.PlayerCharacterStoryList.emplace();
  for (int i = 1; i <= 500; ++i) login.PlayerCharacterStoryList->push_back({i, 1});
  login.PlayerCharacterList.emplace();
  for (const MasterCharacter& idol : MasterDataDatabase::FetchAll<MasterCharacter>())
    login.PlayerCharacterList->push_back({idol.CharacterId, idol.DefaultCostumeId, {}});
  login.PlayerCharacterFriendshipList.emplace();
  for (int i = 1; i <= 30; ++i) {
    Api::PlayerCharacterFriendship idol{i, {}};
    for (int j = 1; j <= 30; ++j) idol.FriendshipList.push_back({j, i * j, j % 9, 1700000000 + i});
    login.PlayerCharacterFriendshipList->push_back(idol);
  }
  return login;
}
struct TestPlayer {
  TestPlayer() { tables.PutAll(); }
  ~TestPlayer() { VX::SingletonBehaviourBase::RemoveAllSingleton(); }
  TestTables tables;
};

void CardList(benchmark::State& state) {
  const TestPlayer player;
  ApiResponseReflector::SetParameter(Login());
  for (auto _ : state) {
    auto cards = UnitUtility::CreateCardPairListByPlayerCardList(PlayerDataUtility::GetPlayerCardList());
    cards = UnitUtility::NarrowCardPairList(
        cards, {.EvolveFlg = CardEvolveNarrowPriority::DisableEvolve, .ContainLimitBreakMax = true});
    cards = UnitUtility::SortCardPairList(cards, CardSortPriority(state.range(0)), true);
    benchmark::DoNotOptimize(cards.data());
    state.counters["shown"] = double(cards.size());
  }
}
BENCHMARK(CardList)
    ->ArgName("priority")
    ->Arg(int(CardSortPriority::Dance))
    ->Arg(int(CardSortPriority::Get))
    ->Unit(benchmark::kMillisecond);

void AutomaticUnit(benchmark::State& state) {
  const TestPlayer player;
  ApiResponseReflector::SetParameter(Login());
  for (auto _ : state)
    benchmark::DoNotOptimize(UnitUtility::SortUnitNo(1, AttributeType::Cool, CardParameterType::All,
                                                     MainCardSortPriority::IgnoreSameCharacter));
}
BENCHMARK(AutomaticUnit)->Unit(benchmark::kMillisecond);

void MergeLogin(benchmark::State& state) {
  const TestPlayer player;
  const Api::ResponseHomeLogin login = Login();
  const bool isFirst = state.range(0);
  auto& flags = LocalDataManager::Instance()->FlagSaveManager();
  ApiResponseReflector::SetParameter(login);
  for (auto _ : state) {
    state.PauseTiming();
    if (isFirst) {
      flags.ClearFlags("released_member");
      flags.ClearFlags("released_characterstory");
      Player() = {};
      Player().ItemList();  // the tables are read once
    }
    state.ResumeTiming();
    ApiResponseReflector::SetParameter(login);
  }
}
BENCHMARK(MergeLogin)->ArgName("isFirst")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void Enter50PlayerActions(benchmark::State& state) {
  const TestPlayer player;
  ApiResponseReflector::SetParameter(Login());
  std::string variables, actions;
  int count = 0;  // of variables
  const auto add = [&](std::string_view action, std::string with, const std::vector<std::string>& gives) {
    for (const std::string& name : gives) {
      const std::string variable = name + std::to_string(count++);
      variables += Format(R"({0}{{"name": "{1}"}})", variables.empty() ? "" : ", ", variable);
      with += Format(R"({0}"{1}": {{"variable": "{2}"}})", with.empty() ? "" : ", ", name, variable);
    }
    actions += Format(R"({0}{{"is": "{1}", "with": {{{2}}}}})", actions.empty() ? "" : ", ", action, with);
  };
  for (int i = 1; i <= 5; ++i) {
    const std::string card = Format(R"("CardNo": {0})", i);
    add("LIVE_GameManager_PlayerData_GetPlayerInfo", "", {"Name", "Level", "Money", "TotalCoin", "Stamina"});
    add("LIVE_DataManager_StaminaData", "", {"RemainingStaminaText", "PlayerStamina", "MaxStamina"});
    add("LIVE_GameManager_PlayerData_GetUnitData", R"("Index": 0)", {"Name", "MainCardNoList", "CostumeIdList"});
    add("LIVE_GameManager_PlayerData_GetCardData", card, {"CardId", "Level", "Exp", "SkillLevel", "LimitBreak"});
    add("LIVE_MasterCard_GetData", R"("cardId": 10101)", {"Rarity", "name", "attribute", "skillId"});
    add("LIVE_MasterCard_GetParameter", R"("cardId": 10101, "level": 9)", {"vocalParam", "danceParam", "TotalParam"});
    add("LIVE_MasterCardExp_GetLevel", R"("rarity": "SR", "exp": 900)", {"level", "nextNeedExp", "expGaugePercent"});
    add("LIVE_CardDataHolder_GetCurrentSelectCardData", "", {"CardNo", "Level", "name", "maxLevel"});
    add("LIVE_MemoryDataHolder_GetCurrentUnitCardNo", "", {"cardNoList"});
    add("LIVE_GameManager_PlayerData_GetItemData", R"("itemId": 2000001)", {"count", "name", "countText"});
  }
  const Ref<Machine> machine = RunMachine(R"({"variables": [)" + variables +
                                          R"(], "states": [{"name": "Show", "on": [{"event": "Again", "to": "Show"}],
                                             "actions": [)" +
                                          actions + "]}]}");
  for (auto _ : state) machine->Send("Again");
  if (machine->Get("Level1").As<int>() != 99) state.SkipWithError("nothing was read");
  machine->Object()->Destroy();
}
BENCHMARK(Enter50PlayerActions)->Unit(benchmark::kMicrosecond);
}  // namespace
}  // namespace Live
