/*
 * Tests the story screens and the calculations behind them. The first two tests check tables of
 * cases without a running game. The others share a fixture that logs in and waits for the home
 * scene, and they walk through the game by touching named buttons: Go follows the steps and
 * returns an empty text when it got through. To change the world, a test alters the player on the
 * server or moves the clock, and then tears the game down and sets it up again, so that the client
 * begins from the new state.
 */
#include <random>

#include "engine/hand.h"
#include "game/app/flow/popups/release_notices.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/data/session/screen_data.h"
#include "game/screens/story/character_story_select.h"
#include "game/screens/story/event_story_select.h"
#include "game/screens/story/main_story_screen.h"
#include "game/screens/story/story_detail_popup.h"
#include "game/screens/story/story_popups.h"
#include "game/story/player/adventure_manager.h"
#include "testing/master_tables.h"
#include "testing/played_game.h"

namespace Live {
namespace {
TEST(MainStoryMap, PlacesCellsInShiftedRows) {
  // A row of 16 cells is followed by one of 15, shifted by half a cell, so two rows take 31. Cells
  // are 72 apart and rows 20: cell 30 is the 15th of the second row, at 36 + 14 * 72 = 1044. Cell
  // 309 = 9 * 31 + 30 ends the twentieth row, at 19 * 20 = 380. Past it, and below 0, the place is
  // -999.
  const struct {
    int grid;
    vec2 place;
  } cases[] = {{0, {0, 0}},   {15, {1080, 0}},    {16, {36, 20}},    {30, {1044, 20}},
               {31, {0, 40}}, {309, {1044, 380}}, {310, vec2(-999)}, {-1, vec2(-999)}};
  for (const auto& [grid, place] : cases)
    EXPECT_EQ(MainStoryButtonGenerator::ConvertGridToPosition(grid), place) << grid;
}

TEST(EventStories, TellWhatToReadNow) {
  TestTables tables;
  // Story 3 stands before story 2, though its EpisodeNum is higher, so the expected order cannot
  // come from the order of the rows.
  tables.Put<MasterEventStory>(
      {{.EventStoryId = 1, .EventId = 7, .UnlockCondition = 1},
       {.EventStoryId = 3, .EventId = 7, .EpisodeNum = 2, .UnlockCondition = 2, .UnlockTargetNum = 500},
       {.EventStoryId = 2, .EventId = 7, .EpisodeNum = 1, .UnlockCondition = 2, .UnlockTargetNum = 100},
       {.EventStoryId = 4, .EventId = 7, .UnlockCondition = 3}});
  // The player has 200 points. Story 2 needs 100, so nothing is missing while it is next; story 3
  // needs 500, so 300 are missing. With state 1 in both chapters the current story stays 2, and it
  // moves on to 3 when the first chapter has state 2.
  const struct {
    int first, second;  // states of the chapters
    EventStoryProgress progress;
  } cases[] = {{0, 0, {1, 2, 0}}, {1, 0, {2, 3, 300}}, {2, 0, {2, 3, 300}},
               {2, 1, {3, 4, 0}}, {1, 1, {2, 4, 0}},   {2, 2, {3, 4, 0}}};
  for (const auto& [first, second, expected] : cases) {
    Player().PlayerEventStoryList = {{2, first}, {3, second}};
    const EventStoryProgress progress = EventStoryUtility::ProgressOf(7, 200);
    EXPECT_EQ(progress.current, expected.current) << first << second;
    EXPECT_EQ(progress.next, expected.next) << first << second;
    EXPECT_EQ(progress.missingPoints, expected.missingPoints) << first << second;
  }
  // No fixture cleans up after this test, so it removes the singletons itself before another test
  // runs.
  VX::SingletonBehaviourBase::RemoveAllSingleton();
}

struct StoryScreens : PlayedGame {
  void SetUp() override {
    PlayedGame::SetUp();
    ASSERT_TRUE(LogIn());
    GameManager::Instance()->ChangeScene("HomeScene");
    ASSERT_TRUE(Comes("HomeScene"));
  }
  // A failed ASSERT leaves only this helper, not the test that called it. The test then goes on
  // and fails at a later step as well.
  static void Open(const std::string& scene) {
    GameManager::Instance()->ChangeScene(scene);
    ASSERT_TRUE(Comes(scene));
  }
  // Changes the player on the server, and begins anew.
  void Change(const std::function<void(server::Player&)>& change) {
    // The player is saved on the server before the teardown, as the login in SetUp begins a new
    // session.
    harbor->game->Enter([&](server::Game& game) {
      server::Player& player = game.Get(DataManager::Instance()->PlayerId());
      change(player);
      player.Save();
    });
    TearDown();
    SetUp();
  }
  static void SkipStory(const std::string& back) {
    ASSERT_TRUE(Comes("AdventureScene"));
    AdventureManager::Instance()->Skip();
    ASSERT_TRUE(Comes(back));
  }
};

TEST_F(StoryScreens, TheMapLeadsFromEpisodeToEpisode) {
  Open("StoryScene");
  ASSERT_EQ(Go({{"StoryScene", "Next"}, {"AdventureScene"}}), "") << "the next episode is one touch away";
  // Leaving is not reading: the episode stays unread, so the rate below is still 0. SkipStory goes
  // to the end and brings the rewards.
  AdventureManager::Instance()->Leave();
  ASSERT_TRUE(Comes("MainStoryScene"));
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  EXPECT_EQ(manager->CurrentEpisodeId, 2);
  EXPECT_EQ(manager->GetUnlockRate(), 0);
  ASSERT_EQ(Go({{"MainStoryScene", "Episode4"}, {"MainStoryScene"}}), "");
  EXPECT_EQ(manager->CurrentEpisodeId, 4) << "a locked one tells its condition";
  EXPECT_TRUE(World::Find("Condition"));
  ASSERT_EQ(Go({{"MainStoryScene", "Episode2"}, {"StoryPlot", "Yes"}}), "");
  SkipStory("MainStoryScene");

  // The popups come in the order in which ShowMainStoryRewards awaits them, first the gift and
  // then the song.
  ASSERT_EQ(Go({{"StoryReward", "Yes"}, {"StorySong", "Yes"}, {"MainStoryScene"}}), "");
  ASSERT_TRUE(Until([] { return StorySelectManager::Instance()->CurrentEpisodeId == 4; })) << "the next one opens";
  // The rate was 0 before and one episode has been read since, so a quarter means one of four.
  EXPECT_EQ(StorySelectManager::Instance()->GetUnlockRate(), 0.25f);
  ASSERT_EQ(Go({{"MainStoryScene", "Read"}, {"AdventureScene"}}), "");
  // The second change is asked for without waiting for the first, and only its scene is awaited.
  // The way back from there must lead to the map and not into the story that was left.
  for (const char* next : {"ProfileScene", "MemberListScene"}) GameManager::Instance()->ChangeScene(next);
  ASSERT_TRUE(Comes("MemberListScene"));
  ASSERT_EQ(Go({{"MemberListScene", "back"}, {"MainStoryScene", "Read"}, {"AdventureScene"}}), "");
  AdventureManager::Instance()->Leave();
  ASSERT_EQ(Go({{"MainStoryScene", "back"}, {"StoryScene"}}), "") << "the way back skips stories, not their pages";
}

TEST_F(StoryScreens, ANoticeLeadsToTheChapterOfItsStory) {
  constexpr int side = 3;
  // Both stories are new, and NextMainStoryId passes over side stories. Without the focus that the
  // notice sets, the map would choose 2, so finding 3 proves that the notice led there.
  Player().PlayerMainStoryList = {{2, StoryUtility::New}, {side, StoryUtility::New}};
  CheckNewStoryPopup::Open(StoryCategory::Sub, side);
  ASSERT_EQ(Go({{"NewStory", "Yes"}, {"MainStoryScene"}}), "");
  EXPECT_EQ(StorySelectManager::Instance()->CurrentEpisodeId, side);
}

TEST_F(StoryScreens, IdolsTellWhatOpensTheirStories) {
  Open("CharacterStoryScene");
  ASSERT_EQ(Go({{"CharacterStoryScene", "Left"}, {"StoryCondition", "Yes"}, {"CharacterStoryScene", "Card"}}), "");
  EXPECT_FALSE(World::Find("Empty"));
  ASSERT_EQ(Go({{"CharacterStoryScene", "Left"}, {"StoryCondition", "Yes"}}), "") << "she has two about her cards";
  EXPECT_TRUE(World::Find("Pair")) << "but one with a friend";
  // Story 2 is made new on the server, so that the next visit has one to read and not just
  // conditions.
  Change([](server::Player& player) { player.Change<Api::PlayerCharacterStory>(2).State = StoryUtility::New; });

  Open("CharacterStoryScene");
  const auto people = World::FindAll<StoryPerson>();
  ASSERT_EQ(people.size(), 5u);
  // The idols are counted from 1, so the second entry is idol 2. The last line checks that she is
  // still in focus after the story and its reward.
  people[1]->toggle->OnClick({});
  ASSERT_EQ(Go({{"CharacterStoryScene", "One"}, {"CharacterStoryScene", "Left"}, {"StoryPlot", "Yes"}}), "");
  SkipStory("CharacterStoryScene");
  ASSERT_EQ(Go({{"StoryReward", "Yes"}, {"CharacterStoryScene"}}), "");
  EXPECT_EQ(Session<StoryData>().character.focusCharacterId, 2);
}

TEST_F(StoryScreens, AKeyOpensWhatWasMissed) {
  Open("EventStoryScene");
  EXPECT_TRUE(World::Find("NoEvent")) << "there were no stories yet";
  // The clock is moved before the restart, so that the new session begins at this time.
  harbor->now = 1'798'120'800;  // the results of the last one are shown
  TearDown();
  SetUp();
  Open("EventStoryScene");
  ASSERT_EQ(Go({{"EventStoryScene", "Left"}, {"StoryKey", "No"}, {"EventStoryScene"}}), "") << "she has no key";
  // Two keys are given, so that the count of 1 below shows that exactly one has been used.
  Change([](server::Player& player) { player.Give({ItemType::StoryRelease, 13000001, 2}); });

  Open("EventStoryScene");
  ASSERT_EQ(Go({{"EventStoryScene", "Left"}, {"StoryKey", "Yes"}}), "");
  ASSERT_TRUE(Until([] { return StoryUtility::GetHasStoryReleaseItemCount() == 1; }));
  ASSERT_TRUE(World::Find<StoryKeyPopup>());
  // The key is already spent, but the popup is closed before it has finished. The story must be
  // open all the same, which IsNew checks below.
  World::Find<StoryKeyPopup>()->OnBackKey();  // before the lock has opened
  ASSERT_EQ(Go({{"EventStoryScene"}}), "");
  const int event = Session<StoryData>().eventData.focusEventId;
  EXPECT_TRUE(EventStorySelect::StoriesOf(event).front().IsNew());
  ASSERT_EQ(Go({{"EventStoryScene", "Left"}, {"StoryPlot", "Yes"}}), "");
  SkipStory("EventStoryScene");
  ASSERT_EQ(Go({{"StoryReward", "Yes"}, {"EventStoryScene"}}), "");
}

TEST_F(StoryScreens, ARunningEventBeginsWithItsPrologue) {
  harbor->now = 1'807'509'600;  // the 12th of April
  TearDown();
  SetUp();
  Open("EventStoryScene");
  const std::vector<EventData> events = EventUtility::FetchReleasedEventList();
  ASSERT_GT(events.size(), 1u);
  EXPECT_EQ(EventStorySelect::WithStories(events).size(), 3u) << "three stories take turns";
  const CommonStoryDataList stories = EventStorySelect::StoriesOf(EventUtility::FindCurrentEventData().EventId);
  ASSERT_EQ(stories.size(), 2u);
  EXPECT_TRUE(stories[0].IsOpen());
  EXPECT_FALSE(stories[1].IsOpen());
  // As the stories take turns, past events can hold the same story as the running one. It must
  // name the same condition there, and not ask for a key.
  for (const EventData& event : events)
    for (const CommonStoryData& story : EventStorySelect::StoriesOf(event.EventId))
      if (story.storyId == stories[1].storyId) EXPECT_EQ(story.condition, stories[1].condition) << "not a key";

  Open("HomeScene");
  ASSERT_EQ(Go({{"NewStory", "No"}, {"HomeScene"}}), "") << "the prologue is new";
  const int last = EventStorySelect::StoriesOf(EventStorySelect::WithStories(events)[1].EventId).front().storyId;
  // A period is chosen beforehand, and the notice has to reach its story all the same. The check
  // compares stories and not events, because events share them.
  Choose<EventStoryPeriod>(6);
  CheckNewStoryPopup::Open(StoryCategory::Event, last);
  ASSERT_EQ(Go({{"NewStory", "Yes"}, {"EventStoryScene"}}), "");
  EXPECT_EQ(EventStorySelect::StoriesOf(Session<StoryData>().eventData.focusEventId).front().storyId, last);
}

TEST_F(StoryScreens, TheWordsRememberTheirTab) {
  const auto isOn = [](const char* tab) { return World::Find(tab)->Get<Toggle>()->IsOn(); };
  Open("TipsgalleryScene");
  EXPECT_TRUE(isOn("All"));
  World::Find("Unacquired")->Get<Toggle>()->OnClick({});
  // The gallery is left and entered again, so the tab has to come from the remembered choice.
  Open("HomeScene");
  Open("TipsgalleryScene");
  EXPECT_TRUE(isOn("Unacquired"));
}

// The player touches whatever there is, in any order.
TEST_F(StoryScreens, NothingLeadsToADeadEnd) {
  // Errors logged before the walk do not count against it.
  const int errors = LoggedErrors();
  // The same seed gives the same numbers, so a failed walk can be tried again.
  std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));  // --gtest_random_seed
  const std::string scenes[] = {"StoryScene", "MainStoryScene", "CharacterStoryScene", "EventStoryScene"};
  int stories = 0;
  // At least 500 touches. If they have not led into a story yet, the walk goes on until one opens,
  // up to 5000, because the check below needs one.
  for (int touches = 0; touches < 500 || (!stories && touches < 5000); ++touches) {
    // The name of the scene is empty while scenes change.
    ASSERT_TRUE(Until([] { return !Scene().empty(); })) << touches;
    if (Scene() == "AdventureScene") {
      ++stories;
      AdventureManager::Instance()->Skip();
      ASSERT_TRUE(Until([] { return !Scene().empty() && Scene() != "AdventureScene"; })) << touches;
    }
    if (Scene() == "TitleScene") ASSERT_TRUE(LogIn());  // the menu leads there, too
    // A touch may lead out of the story screens, so the walk returns to one of the four.
    if (std::ranges::find(scenes, Scene()) == std::end(scenes)) Open(scenes[random() % std::size(scenes)]);
    const std::vector<Ref<Button>> buttons = World::FindAll<Button>();
    // One number more than there are buttons stands for the back key: with 9 buttons it is pressed
    // once in 10 times, and without buttons each time.
    const size_t choice = random() % (buttons.size() + 1);
    if (choice < buttons.size()) Hand::Tap(*buttons[choice]);
    else Hand::PressBack();
    // A wait of 0 to 19 frames lets touches also fall into moving popups and changing scenes.
    StepFrames(int(random() % 20));
  }
  EXPECT_TRUE(Until([] { return !Scene().empty(); }));
  EXPECT_GT(stories, 0);
  EXPECT_EQ(LoggedErrors(), errors);
}
}  // namespace
}  // namespace Live
