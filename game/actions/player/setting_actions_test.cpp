#include "game/data/player/settings/setting_data_holder.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/session/player_data.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
struct SettingActions : testing::Test {
  ~SettingActions() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  TestFolder folder;
  SettingData& Saved() { return SettingUtility::SaveData(); }
};

TEST_F(SettingActions, TouchOnlyWhatHasAVariable) {
  Saved().Set(&SettingData::liveBgmVolume, 3);
  const OneAction read("LIVE_Setting_GetSaveData", "", {"LiveBgmVolume", "LiveRhythmIconSize"});
  EXPECT_EQ(read.Get<int>("LiveBgmVolume"), 3);
  EXPECT_EQ(read.Get<SettingConst::RhythmIconSize>("LiveRhythmIconSize"), SettingConst::RhythmIconSize::Medium);

  RunMachine(R"({"variables": [{"name": "loud", "value": 99}, {"name": "muted", "value": true}],
    "states": [{"name": "A", "actions": [{"is": "LIVE_Setting_SetSaveData", "with": {
      "LiveBgmVolume": {"variable": "loud"}, "IsMuteLiveBgmVolume": {"variable": "muted"}}}]}]})");
  SettingData expected;
  expected.liveBgmVolume = 10;
  expected.isMuteLiveBgmVolume = true;
  EXPECT_EQ(ToJson(Saved()), ToJson(expected));
  LocalDataManager::RemoveInstance();  // the program ends and begins anew
  EXPECT_EQ(Saved().liveBgmVolume, 10);
}

TEST_F(SettingActions, BringTheScreensCopyThroughALive) {
  const Ref<Machine> machine = RunMachine(R"({
    "variables": [{"name": "volume", "value": 2}, {"name": "category", "value": 5}, {"name": "page", "value": 5},
                  {"name": "frames", "value": 0}],
    "states": [
      {"name": "Load", "finished": "Leave", "actions": [
        {"is": "LIVE_Setting_LoadToHolderData"},
        {"is": "LIVE_Setting_SetHolderLocalData", "with": {"MvBgmVolume": {"variable": "volume"}}},
        {"is": "LIVE_Setting_SetTmpHoldDataFromHolderData", "with": {"selectedPage": 3, "adjustRhythmTimingValue": 99}},
        {"is": "LIVE_Setting_LoadToHolderData"}]},
      {"name": "Leave", "on": [{"event": "Back", "to": "Back"}]},
      {"name": "Back", "actions": [{"is": "LIVE_Setting_GetTmpHoldDataToHolderData", "with": {
        "selectedCategory": {"variable": "category"}, "selectedPage": {"variable": "page"},
        "adjustRhythmTimingValue": {"variable": "frames"}}}], "on": [{"event": "Save", "to": "Save"}]},
      {"name": "Save", "actions": [{"is": "LIVE_Setting_SaveFromHolderData"},
        {"is": "LIVE_Setting_IsLoadedHolderData", "with": {"notExists": "Empty"}}],
       "on": [{"event": "Empty", "to": "Empty"}]},
      {"name": "Empty"}]})",
                                          "SettingDataHolder");
  const Ref<SettingDataHolder> holder = machine->Object()->Get<SettingDataHolder>();
  EXPECT_EQ(holder->LocalSettingData->mvBgmVolume, 7);
  machine->Send("Back");
  EXPECT_EQ(holder->LocalSettingData->mvBgmVolume, 2);
  EXPECT_EQ(machine->Get("category").As<int>() * 1000 + machine->Get("page").As<int>() * 100 +
                machine->Get("frames").As<int>(),
            330);
  EXPECT_EQ(Saved().mvBgmVolume, 7);
  machine->Send("Save");
  EXPECT_EQ(Saved().mvBgmVolume, 2);
  EXPECT_TRUE(machine->State() == "Empty");
}

TEST_F(SettingActions, KeepTheOptionsOfLists) {
  const std::string options = "LIVE_LocalData_OutGameSettingData_";
  const auto rarities = [&] {
    const OneAction read(options + "GetCardRarityNarrowData", "", {"rarityN", "rarityR", "raritySR", "rarityUR"});
    std::string all;
    for (const char* rarity : {"rarityN", "rarityR", "raritySR", "rarityUR"}) all += read.Get<bool>(rarity) ? "1" : "0";
    return all;
  };
  EXPECT_EQ(rarities(), "1111");
  OneAction(options + "SetCardRarityNarrowData", R"("raritySR": true)", {});
  EXPECT_EQ(rarities(), "0010");

  const auto unit = [&] { return OneAction(options + "GetLastUseUnitNo", "", {"value"}).Get<int>("value"); };
  std::vector<Api::PlayerUnit>& units = Player().UnitList;
  OneAction(options + "SetLastUseUnitNo", R"("value": 2)", {});
  EXPECT_EQ(unit(), 0) << "there are none";
  units = {{.UnitNo = 1}, {.UnitNo = 2}};
  EXPECT_EQ(unit(), 2);
  units.pop_back();
  EXPECT_EQ(unit(), 1);
}
}  // namespace
}  // namespace Live
