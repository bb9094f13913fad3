// A page is as the player has left it: a row for each choice that can be seen.
#include <gtest/gtest.h>

#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/live_choices.h"
#include "game/data/session/screen_data.h"
#include "game/screens/music/prepare/guest_select_screen.h"
#include "testing/played_game.h"

namespace Live {
namespace {
using Way = std::vector<AutoPlayer::Step>;
const Way guests{{"MusicSelectScene", "PlayButton"}, {"GuestSelectScene"}};
const Way units{guests[0], {"GuestSelectScene", "Next"}, {"UnitSelectScene"}};
const Way live{units[0], units[1], {"UnitSelectScene", "Go"}, {"LiveReadyScene"}};
const Way videos{
    {"HomeScene", "Menu"}, {"HomeScene", "Other/Videos"}, {"MusicSelectScene", "PlayButton"}, {"UnitSelectMVScene"}};

struct Row {
  Way way;
  std::vector<std::string> touches;  // with which he chooses
  bool isForGood = false;
};
void PrintTo(const Row& row, std::ostream* out) { *out << row.way.back().place << " " << row.touches.front(); }
struct Choices : PlayedGame, testing::WithParamInterface<Row> {
  void SetUp() override {
    PlayedGame::SetUp();
    ASSERT_TRUE(LogIn());
  }
  static std::string Visit(const Way& way) {
    GameManager::Instance()->ChangeScene(way[0].place);
    return Go(way);
  }
  static std::set<std::string> SeenAtRest() {
    Until([] { return false; }, 5);
    std::set<std::string> seen = Seen();
    // Time passes, and the five missions of the week are new only once.
    std::erase_if(seen, [](const std::string& one) { return one.starts_with("還有") || one == "NEW" || one == "5"; });
    return seen;
  }
};

TEST_P(Choices, AreThereAgain) {
  const auto& [way, touches, isForGood] = GetParam();
  const std::string page = way.back().place;
  ASSERT_EQ(Visit(way), "");
  const auto before = SeenAtRest();
  for (const std::string& touch : touches) ASSERT_EQ(Go({{page, touch}, {page}}), "");
  const auto left = SeenAtRest();
  EXPECT_NE(left, before) << "it is no choice";
  if (isForGood) Restart();
  ASSERT_EQ(Visit({{"HomeScene"}}), "");
  ASSERT_EQ(Visit(way), "");
  const auto found = SeenAtRest();
  for (const auto& one : left) EXPECT_TRUE(found.contains(one)) << one;
}
INSTANTIATE_TEST_SUITE_P(On, Choices,
                         testing::ValuesIn(std::vector<Row>{
                             {{{"HomeScene"}}, {"Cards/Button"}, true},
                             {{{"MusicSelectScene"}}, {"Levels/Hard"}},
                             {{{"MusicSelectScene"}}, {"Flat"}},
                             {{{"MusicSelectScene"}}, {"Rehearsal"}},
                             {units, {"Next1"}, true},
                             {live, {"Rates/Twice"}},
                             {live, {"Rehearsal/Switch"}},
                             {{{"TeamScene"}}, {"After"}, true},
                             {{{"CardListScene"}}, {"Komomo"}},
                             {{{"CardReinforceScene"}}, {"Cards"}},
                             {{{"MemberListScene"}}, {"Sort"}},
                             {{{"MemberNoteScene"}}, {"Secrets"}},
                             {{{"PlayerTitleScene"}}, {"Got"}},
                             {{{"ClosetScene"}}, {"OthersTab"}},
                             {{{"MissionScene"}}, {"Weekly"}},
                             {{{"FriendsScene"}}, {"FromUser"}},
                             {{{"PresentScene"}}, {"Ticket"}},
                             {{{"PresentScene"}}, {"Order"}},
                             {{{"ExchangesScene"}}, {"Ticket"}},
                             {{{"TipsgalleryScene"}}, {"Unacquired"}},
                             {{{"MainStoryScene"}}, {"Voice"}},
                             {{{"CharacterStoryScene"}}, {"Team/Next"}, true},
                         }),
                         [](const auto& row) {
                           std::string name = row.param.way.back().place + row.param.touches.front();
                           std::erase_if(name, [](char letter) { return !std::isalnum(letter); });
                           return name;
                         });

struct ChosenPeople : PlayedGame {};
TEST_F(ChosenPeople, AGuestStaysWhoeversProfileIsSeen) {
  ASSERT_TRUE(LogIn());
  GameManager::Instance()->ChangeScene("MusicSelectScene");
  ASSERT_EQ(Go(guests), "");
  const auto list = [] { return World::Find<GuestView>(); };
  list()->NormalTapAction(list()->GetCellByIndex(2));
  const std::string who = list()->GetDataByIndex(2)->GuestKey;
  ASSERT_EQ(Go({{"GuestSelectScene", "Next"}, {"UnitSelectScene", "back"}, {"GuestSelectScene"}}), "");
  EXPECT_EQ(list()->chosen, 2);
  Session<OutGameData>().SelectGuestData.GuestKey = list()->GetDataByIndex(1)->GuestKey;
  ASSERT_EQ(Go({{"GuestSelectScene", "back"},
                {"MusicSelectScene", "PlayButton"},
                {"GuestSelectScene", "Next"},
                {"UnitSelectScene", "Go"},
                {"LiveReadyScene", "Purse"},
                {"StaminaScene", "back"},
                {"LiveReadyScene"}}),
            "");
  EXPECT_EQ(Session<BasicInGamePrepareData>().GuestData->GuestKey, who);
}
TEST_F(ChosenPeople, StandWhereTheyWerePutInAVideo) {
  ASSERT_TRUE(LogIn());
  const auto places = [] {
    GameManager::Instance()->ChangeScene("HomeScene");
    EXPECT_EQ(Go(videos), "");
    std::vector<int> idols;
    for (const VideoIdol& idol : Session<BasicInGamePrepareData>().characterUnitData) idols.push_back(idol.characterId);
    return idols;
  };
  std::vector<int> wish = places();
  ASSERT_EQ(Go({{"UnitSelectMVScene", "Member1"}, {"UnitSelectMVScene", "Member3"}, {"UnitSelectMVScene"}}), "");
  std::swap(wish[3], wish[0]);  // the first from the left, and the middle
  EXPECT_EQ(places(), wish);
}
}  // namespace
}  // namespace Live
