/*
 * Runs the actions of the story map and of the reward popups by name and compares what they give
 * with expected values. The fixture fills the master tables, gives the player five main stories in
 * different states and adds a StorySelectManager to an object. OneAction then takes an action's
 * inputs as JSON text and offers its end state and outputs. The first test asks about the map and
 * then moves it; the second puts rewards into the shared ScriptParam and follows how each one
 * stops being due. The fixture removes the singletons after each test, so no state passes from one
 * to the other.
 */
#include "game/data/session/player_data.h"
#include "game/screens/story/story_select_manager.h"
#include "game/story/script/script_manager.h"
#include "game/ui/lists/fsm_views.h"
#include "testing/actions.h"
#include "testing/folder.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
struct MainStoryActions : testing::Test {
  MainStoryActions() {
    tables.PutAll();
    // Stories 2, 4 and 6 are episodes 1 to 3 of chapter 1, and story 8 goes on counting as episode
    // 4 in chapter 2. Story 5 has another EpisodeType and shares EpisodeNum 1 with story 2, so the
    // number alone does not identify a row.
    tables.Put<MasterMainStory>({{.MainStoryId = 2, .ChapterNum = 1, .BgId = 5, .EpisodeNum = 1},
                                 {.MainStoryId = 4, .ChapterNum = 1, .BgId = 5, .EpisodeNum = 2, .VoiceFlag = 1},
                                 {.MainStoryId = 5, .ChapterNum = 1, .BgId = 5, .EpisodeType = 1, .EpisodeNum = 1},
                                 {.MainStoryId = 6, .ChapterNum = 1, .BgId = 5, .EpisodeNum = 3},
                                 {.MainStoryId = 8, .ChapterNum = 2, .BgId = 7, .EpisodeNum = 4}});
    // Each pair is a story's id and its state. The cases below expect story 2 (state 2) to be
    // read, story 4 (state 1) to be the new one and story 6 (state 0) to be locked.
    Player().PlayerMainStoryList = {{2, 2}, {4, 1}, {5, 1}, {6, 0}, {8, 0}};
    map = GameObject::Make("Map")->Add<StorySelectManager>();
  }
  ~MainStoryActions() override {
    // The body of a destructor runs before the members are destroyed, so the map and the
    // singletons go while the folder and the tables still exist.
    map->Object()->Destroy();
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    VX::SingletonBase::RemoveAllSingleton();
    World::Step();
  }
  // Declared before the tables, so it is there when they are built and is destroyed after them.
  const TestFolder folder;
  TestTables tables;
  Ref<StorySelectManager> map;
};

TEST_F(MainStoryActions, TellWhatTheMapShows) {
  // Each row checks one output, so an action with two interesting outputs has two rows. Episode 9
  // does not exist and must count as locked. For the plot popup, index 2 is the place of story 5
  // in the list 2, 4, 5.
  const struct {
    const char *action, *with, *gives;
    int value;
  } cases[] = {
      {"GetChapterDataCountAction", "", "chapterDataCount", 2},
      {"GetChapterFirstMainStoryIdAction", R"("chapterId": 2)", "firstMainStoryId", 8},
      {"GetBgIdAction", "", "bgId", 5},
      {"GetNewMainStoryIdAction", "", "mainStoryId", 4},
      {"GetNewMainStoryIdAction", "", "chapterId", 1},
      {"SetChapterCellDataAction", R"("selectedChapterId": 1)", "chapterId", 1},
      {"SetChapterCellDataAction", R"("selectedChapterId": 1)", "isSelect", 1},
      {"SetIconImageParamAction", R"("mainStoryId": 6)", "Key2", 3},
      {"SetupSlideViewCellAction", R"("mainStoryId": 4)", "isVoice", 1},
      {"VoiceButtonAction", "", "isVoiceFlag", 1},
      {"IsInitMainStoryAction", "", "isInit", 1},
      {"LIVE_StorySelectManagerGetEpisode", "", "episode", 4},
      {"LIVE_StorySelectManagerGetLocked", R"("episodeNum": 3)", "isLock", 1},
      {"LIVE_StorySelectManagerGetLocked", R"("episodeNum": 9)", "isLock", 1},
      {"LIVE_StorySelectManagerGetReaded", R"("episodeNum": 1)", "isRead", 1},
      {"LIVE_StorySelectManagerGetUnlockLength", "", "unlockLength", 1},
      {"LIVE_StoryPlotPopupSlideViewCreateDataList", R"("currentEpisode": 5)", "currentIndex", 2},
  };
  for (const auto& [action, with, gives, value] : cases) {
    const OneAction done(action, with, {gives});
    EXPECT_EQ(done.State(), "Done") << action;
    // A row does not say whether its output is a number or a flag, so both are read and the larger
    // one counts. A true `isLock` gives 1, and `bgId` stays 5 because a flag adds at most 1.
    EXPECT_EQ(std::max(done.Get<int>(gives), int(done.Get<bool>(gives))), value) << action << " " << gives;
  }
  // The rows carry story ids under the name `episodeNum`: 2, 4 and 5. Stories 6 and 8, whose state
  // is 0, are not listed.
  const OneAction rows("LIVE_StoryPlotPopupSlideViewCreateDataList", "", {"dataList"});
  std::vector<int> episodes;
  for (const VX::CommonRow& row : rows.Get<std::vector<VX::CommonRow>>("dataList"))
    episodes.push_back(row->dic.GetValue("episodeNum").As<int>());
  EXPECT_EQ(episodes, (std::vector{2, 4, 5}));
  // An id without a row must not keep the action from ending.
  EXPECT_EQ(OneAction("SetIconImageParamAction", R"("mainStoryId": 99)", {}).State(), "Done");

  // Entry 1 is story 4. Now story 5 is the only one left in state 1, and the answer must still be
  // 4.
  Player().PlayerMainStoryList[1].State = StoryUtility::Read;
  EXPECT_EQ(StorySelectManager::NextMainStoryId(), 4) << "never a side story, though one is unread";

  // The action runs when this object is made. Story 8 is the only one of chapter 2, so the map
  // must go there.
  const OneAction chapter("LIVE_StorySelectManagerSetChapter", R"("chapter": 2)", {});
  EXPECT_EQ(map->CurrentEpisodeId, 8);
  // The second argument 2 leads to story 2, although it is story 4 that has EpisodeNum 2.
  map->SetChapter(1, 2);
  EXPECT_EQ(map->CurrentEpisodeId, 2) << "the one where the figure stands";
}

TEST_F(MainStoryActions, TellEachRewardOnce) {
  // A reference to the manager's own ScriptParam, so later changes through `last` are what the
  // actions see.
  ScriptParam& last = ScriptManager::Instance()->ScriptParam = ScriptParam(ScriptType::SubStory, {5});
  last.FirstReadRewardFlag = last.ChapterReadRewardNo = 1;
  last.UnlockMusicIdList = {2, 3};
  const std::vector<std::string> due = {"isOpenFirstReadRewardPopup", "isOpenChapterReadRewardNoPopup",
                                        "isOpenUnlockMusicIdListPopup"};
  // Writes what is due as three digits in the order of `due`: first read, chapter, music. "101"
  // means that only the chapter's popup is done.
  const auto isDue = [&] {
    const OneAction rewards("OpenRewardPopupAction", "", due);
    std::string text;
    for (const std::string& popup : due) text += rewards.Get<bool>(popup) ? "1" : "0";
    return text;
  };
  EXPECT_EQ(isDue(), "111");
  // Tells that a music popup will follow, and uses up the chapter's reward: "111" becomes "101".
  EXPECT_TRUE(OneAction("SetupChapterReadRewardPopupAction", "", {"isOpenUnlockMusicPopup"})
                  .Get<bool>("isOpenUnlockMusicPopup"));
  EXPECT_EQ(isDue(), "101");
  EXPECT_EQ(OneAction("GetRewardAction", "", {"title"}).State(), "Done");
  EXPECT_EQ(isDue(), "001") << "the dialog tells it once";
  // Gives 2, the first id of the list. After this one run no music popup is due any more.
  EXPECT_EQ(OneAction("SetupUnlockMusicPopupAction", "", {"musicId"}).Get<int>("musicId"), 2);
  EXPECT_EQ(isDue(), "000");
  // Replaces the whole ScriptParam through the reference. The flag is then set again, so only the
  // type of the script can be the reason for "000".
  last = ScriptParam(ScriptType::CharacterStory, {5});
  last.FirstReadRewardFlag = 1;
  EXPECT_EQ(isDue(), "000") << "the stories of the idols have another way";
}
}  // namespace
}  // namespace Live
