#include "game/data/master/tables/characters.h"
#include "game/data/player/api_response_reflector.h"
#include "game/data/session/data_manager.h"
#include "testing/actions.h"
#include "testing/folder.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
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
