#include "game/data/session/data_manager.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/session/player_data.h"
#include "game/data/session/screen_data.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
struct SessionActions : testing::Test {
  TestFolder folder;
  Ref<DataManager> session = DataManager::Instance();
  ~SessionActions() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
};

TEST_F(SessionActions, TellOnceThatThereWasAReward) {
  Session<EventPrepareData>().DailyCheckJoinRewardFlag = true;
  for (const auto& [isEnd, isThere] : {std::pair("false", true), {"true", true}, {"true", false}})
    EXPECT_EQ(OneAction("LIVE_DataManager_EventPrepareData_GetJoinRewardFlg", Format(R"("callCheckEnd": {0})", isEnd),
                        {"dailyCheckJoinRewardFlg"})
                  .Get<bool>("dailyCheckJoinRewardFlg"),
              isThere);
}

TEST_F(SessionActions, ChangeOnlyWhatIsGiven) {
  Session<StoryData>().character = {
      .focusTeamId = 4, .focusCharacterId = 5, .focusCategory = StoryData::Category::Pair};
  OneAction("LIVE_DataManager_StoryData_SetData", R"("focusCharacterId": 0)", {});
  EXPECT_EQ(Session<StoryData>().character.focusTeamId, 4);
  EXPECT_EQ(Session<StoryData>().character.focusCharacterId, 0);
  EXPECT_EQ(Session<StoryData>().character.focusCategory, StoryData::Category::Pair);
}

TEST_F(SessionActions, ShowTheStaminaThatIsMissing) {
  for (const auto& [stamina, text] : {std::pair(8, "09:50"), {10, ""}}) {
    session->SetLatestServerTime(1'500'000'010);
    World::Step();
    Player().PlayerInfo = {.Stamina = stamina, .MaxStamina = 10, .StaminaRecoverTime = 1'500'000'000};
    const OneAction read("LIVE_DataManager_StaminaData", R"("RemainingStaminaFormat": "mm:ss")",
                         {"RemainingStaminaText", "IsShowRemainingStaminaText", "PlayerStamina"});
    EXPECT_EQ(read.Get<std::string>("RemainingStaminaText"), text);
    EXPECT_EQ(read.Get<bool>("IsShowRemainingStaminaText"), stamina < 10);
    EXPECT_EQ(read.Get<int>("PlayerStamina"), stamina);
  }
}

TEST_F(SessionActions, KnowWhereTheNewsAre) {
  for (const auto& [type, event, isFocus] :
       {std::tuple(0, "SetUpdate", false), {1, "SetUpdate", true}, {2, "SetBug", true}, {3, "SetOpne", true}}) {
    Session<FocusData>().FocusInformationType = type;
    const OneAction read("LIVE_DataManager_GetDataManagerFocusInfo", "", {"isFocus"},
                         {"SetUpdate", "SetBug", "SetOpne"});
    EXPECT_EQ(read.State(), event);
    EXPECT_EQ(read.Get<bool>("isFocus"), isFocus);
  }
}
}  // namespace
}  // namespace Live
