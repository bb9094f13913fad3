/*
 * Runs several tutorial actions for a small made-up player and compares what they put into their
 * variables. Each case names an action, its parameters and its outputs; the outputs are joined
 * into one text, so that a single comparison covers them all. The quality of the live comes from
 * shared local settings, so it has to be set before the action that reads it runs.
 */
#include "game/data/player/player_data_utility.h"
#include "game/data/session/data_manager.h"
#include "game/data/settings/local_data_manager.h"
#include "testing/actions.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
TEST(TutorialActions, TellWhatTheLessonsShow) {
  TestTables tables;
  tables.PutAll();
  PlayerData& player = Player();
  // The unit names its cards in the opposite order of this list. Index 0 is therefore card number
  // 8, with id 10101 and level 3, and index 1 is number 7, with id 20101.
  player.CardList = {{.CardNo = 7, .CardId = 20101, .Level = 20}, {.CardNo = 8, .CardId = 10101, .Level = 3}};
  player.UnitList = {{.UnitNo = 1, .MainCardNoList = {8, 7}}};
  auto settings = [](GameConst::DanceModeSpec level) {
    LocalDataManager::Instance()->localData.settingData.livePerformanceLevel = level;
  };
  // This level has no text, which is why the last case expects "0 " from a variable that stays
  // empty.
  settings(GameConst::DanceModeSpec::Worst3D);
  using Names = std::vector<std::string>;
  const struct {
    const char *action, *with;
    Names gives;
    std::string told;
  } cases[] = {
      {"GetTutorialEvolveCardInfoAction",
       "",
       {"EvolutionBeforeCardId", "EvolutionAfterCardId", "Rarity"},
       "10101 10201 2 "},
      {"SetTutorialEvolveBordAction",
       "",
       {"cardId", "cardLevel", "afterCardId", "afterCardLevel", "evolveItemId_1", "evolveItemIdCount_1",
        "evolveItemIdCount_2"},
       "10101 3 10201 30 6000101 5 0 "},
      {"SetTutorialEvolveSceneCharacterIconAction", R"("index": 0)", {"cardId", "level", "isLevelMax"}, "10101 3 0 "},
      {"SetTutorialEvolveSceneCharacterIconAction", R"("index": 1)", {"cardId", "level", "isLevelMax"}, "20101 20 1 "},
      {"SetTutorialEvolveSceneCharacterIconAction", R"("index": 2)", {"cardId", "level"}, "0 0 "},
      {"TutorialSetLivePerformanceLevelTextAction", "", {"LivePerformanceLevelText"}, "0 "},
  };
  for (const auto& [action, with, gives, told] : cases) {
    const OneAction one(std::string("LIVE_TutorialAction_") + action, with, gives);
    std::string text;
    for (const std::string& name : gives) {
      const std::string word = one.Get<std::string>(name);
      // What is not text is read as a bool and then as a number: level 3 gives "3", a true flag
      // "1", and a false flag or an unset variable "0".
      text += (word.empty() ? std::to_string(one.Get<bool>(name) ? 1 : one.Get<int>(name)) : word) + " ";
    }
    EXPECT_EQ(text, told) << action;
  }
  settings(GameConst::DanceModeSpec::Low3D);
  const OneAction quality("LIVE_TutorialAction_TutorialSetLivePerformanceLevelTextAction", "",
                          {"LivePerformanceLevelText"});
  EXPECT_FALSE(quality.Get<std::string>("LivePerformanceLevelText").empty());
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
