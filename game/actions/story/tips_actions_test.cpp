/*
 * Runs the actions of the words gallery in one fixed sequence and compares the outputs of each,
 * joined into one text, with what is expected. The gallery keeps its titles and the open word
 * between the cases, so each case can depend on those before it. The titles are created first,
 * opening word 2 takes away its mark as new, and the request in LIVE_SetTipsData lets
 * LIVE_UpdateTipsData end its wait. Moving a row can therefore change the results of later ones.
 */
#include "game/data/settings/local_data_manager.h"
#include "game/screens/story/tips_gallery_scene_utility.h"
#include "testing/actions.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
// Two words. The second one has two explanations, and the player has read one of them.
TEST(TipsActions, TellWhatThePlayerKnows) {
  TestTables tables;
  tables.PutAll();
  // TipsType is the word and CharacterId the one who explains it, so the last two rows are two
  // explanations of word 2.
  tables.Put<MasterTips>({{.TipsId = 1, .TipsType = 1, .TipsWordCount = 1, .CharacterId = 5},
                          {.TipsId = 2, .TipsType = 2, .TipsWordCount = 2, .CharacterId = 1},
                          {.TipsId = 3, .TipsType = 2, .TipsWordCount = 2, .CharacterId = 3}});
  auto& flags = LocalDataManager::Instance()->FlagSaveManager();
  flags.FlagOn("TipsBrowseType", {2});
  // Marks the explanation of word 2 by character 3 as read, which is why the cases expect "1/2".
  flags.FlagOn("TipsBrowseTypeAndCharacterId", {2, 3});
  using Names = std::vector<std::string>;
  const Names cell{"tipsTitleType", "isGet", "isComplete", "isNew"},
      counts{"NewCountAll", "NewCountAcquired", "NewCountUnacquired", "NewCountUnacquiredIsEnable"};
  // `told` has a space after each output, in the order of `gives`. "2 1 0 1 " for a cell reads:
  // word 2, acquired, not complete, new. After the word is opened, the last digit is 0 and the
  // count of new words falls from 2 to 1.
  const struct {
    const char *action, *with;
    Names gives;
    std::string told;
  } cases[] = {
      {"LIVE_TipsGalleryAction_CreateTipsTitleScrollView", "", {}, ""},
      {"LIVE_TipsGalleryAction_SetTipsTitleScrollView", "", {"listCount"}, "2 "},
      {"LIVE_TipsGalleryAction_SetNewCount", "", counts, "2 1 1 1 "},
      {"LIVE_TipsGalleryAction_SetTipsTitleScrollViewType", R"("tabType": "Acquired")", {}, ""},
      {"LIVE_TipsGalleryAction_GetTipsTitleCellInfo", R"("index": 0)", cell, "2 1 0 1 "},
      {"LIVE_TipsGalleryAction_SaveTipsTitleScrollView", R"("tipsType": 2)", {}, ""},
      {"LIVE_TipsGalleryAction_GetTipsTitleCellInfo", R"("index": 0)", cell, "2 1 0 0 "},
      {"LIVE_TipsGalleryAction_SetNewCount", "", counts, "1 0 1 1 "},
      {"LIVE_TipsGalleryAction_GetTipsCharacterScrollViewType", "", {"listCount", "getCount"}, "2 1/2 "},
      {"LIVE_TipsGalleryAction_SetTipsCharacterScrollViewType",
       R"("index": 1)",
       {"characterId", "isTap", "isRead"},
       "3 0 1 "},
      {"LIVE_TipsGalleryAction_SetTipsComplete", "", {"nowComplete", "nowHarvest"}, "0 0/3 "},
      {"LIVE_SetTipsData", R"("isUpdate": true, "tipsIdIndex": "1", "tipsCharacterIndex": "1")", {}, ""},
      {"LIVE_GetTipsData", "", {"tipsIdIndex", "tipsCharacterIndex"}, "2 2 "},
      {"LIVE_TipsScrollView", R"("tipsIndex": "1", "isIconScrollView": true)", {"characterId", "isComplete"}, "3 0 "},
      {"LIVE_UpdateTipsData",
       R"("defaultSpeech": "?")",
       {"tipsCharacterId", "possessionChara", "maxPossessionChara"},
       "3 1 2 "},
      {"LIVE_TipsScrollViewIconTapAction", R"("iconIndex": "1", "isTap": true)", {"selectTips"}, "1 "},
  };
  for (const auto& [action, with, gives, told] : cases) {
    const OneAction one(action, with, gives);
    EXPECT_EQ(one.State(), "Done") << action;
    std::string text;
    for (const std::string& name : gives) {
      const std::string word = one.Get<std::string>(name);
      // The table does not name the types of the outputs, so text is tried first, then a flag,
      // then a number. A true flag becomes "1", and a false one falls through to the number and
      // becomes "0".
      text += (word.empty() ? std::to_string(one.Get<bool>(name) ? 1 : one.Get<int>(name)) : word) + " ";
    }
    EXPECT_EQ(text, told) << action;
  }
  // Otherwise the singletons, with what the cases left in them, would outlive this test.
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
