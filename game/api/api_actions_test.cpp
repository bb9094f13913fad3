#include "game/data/master/queries/cards.h"
#include "game/data/player/player_data_utility.h"
#include "testing/actions.h"
#include "testing/api_calls.h"

namespace Live {
namespace {
struct ApiActions : ApiWay {
  std::string Run(const std::string& action, const std::string& with) {
    const OneAction call("LIVE_Api_" + action, with, {}, {"successEvent", "errorEvent"});
    EXPECT_TRUE(Until([&] { return call.State() != "It"; })) << action << " hangs";
    return call.State();
  }
};

TEST_F(ApiActions, EndWithAnEvent) {
  LogIn();
  PlayerData& has = Player();
  const int costume = MasterCardUtility::FetchMasterCard(has.CardList.at(1).CardId)->CostumeId;
  const auto unit = [&](int no) -> const PlayerUnit& { return *PlayerDataUtility::GetUnit(no); };
  const struct {
    const char *action, *with;
    bool isDone;
    std::function<bool()> holds;
  } cases[] = {
      {"ChangePlayerName", R"("value": "漣")", true, [&] { return session->PlayerName() == "漣"; }},
      {"SaveUnitName", R"("UnitNo": 1, "value": "五")", true, [&] { return unit(1).Name == "五"; }},
      {"SaveUnitName", R"("UnitNo": 99, "value": "五")", false, nullptr},
      {"AutoSetUnit", R"("UnitNo": 2, "cardParameterType": "All")", true,
       [&] { return !std::ranges::count(unit(2).MainCardNoList, 0); }},
      {"AutoChangeUnitCostume", R"("unitNo": 1, "autoSelectPriority": "MatchMainCard")", true,
       [&] { return unit(1).CostumeIdList.at(1) == costume; }},
      {"ChangeUnitCostume", R"("unitNo": 1, "cardIndexInMain": 5)", false, nullptr},
      {"BreakUnit", R"("UnitNo": 2)", true, [&] { return !PlayerDataUtility::GetEnableLiveStart(2); }},
      {"SetProtectByCardNo", R"("cardNo": 3, "protect": true)", true,
       [&] { return PlayerDataUtility::FindPlayerCard(3)->ProtectFlag == 1; }},
      {"SetProtectByCardNo", R"("cardNo": 3)", true,
       [&] { return PlayerDataUtility::FindPlayerCard(3)->ProtectFlag == 0; }},
      {"SetProtectByCardNoList", "", false, nullptr},
      {"SellCard", R"("cardNoList": [99])", false, nullptr},
      {"SellCard", "", false, nullptr},
      {"StaminaByItem", R"("itemId": 2000001, "count": 1)", false, nullptr},
  };
  for (const auto& [action, with, isDone, holds] : cases) {
    EXPECT_EQ(Run(action, with), isDone ? "successEvent" : "errorEvent") << action << with << player.Last();
    if (holds) EXPECT_TRUE(holds()) << action;
  }
}
}  // namespace
}  // namespace Live
