#include "game/data/session/basic_in_game_prepare_data.h"

#include <gtest/gtest.h>

#include <set>

#include "game/data/master/queries/songs.h"
#include "game/data/session/player_data.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
// With the tables of this game, in which the idols 1 to 5 have the cards 10101 to 50101.
class Preparation : public testing::Test {
 protected:
  Preparation() {
    tables_.PutAll();
    PlayerData& player = Player();
    for (int i = 1; i <= 5; ++i) player.CardList.push_back({.CardNo = i, .CardId = i * 10000 + 101, .Level = i});
    player.CardList.push_back({.CardNo = 6, .CardId = 10801, .Level = 1});  // the first idol's, too
    for (int i = 1; i <= 5; ++i) player.CharacterList.push_back({.CharacterId = i});
  }
  ~Preparation() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  TestTables tables_;
};

TEST_F(Preparation, FiveDifferentIdolsStandOnTheStage) {
  struct Case {
    const char* what;
    std::vector<int> cards, characters;  // 0: by chance
  };
  const std::vector<int> costumes{100003, 0, 300002, 0, 500002};
  for (const auto& [what, cards, characters] : {Case{"each has a card", {5, 2, 3, 4, 1}, {5, 2, 3, 4, 1}},
                                                Case{"one has two", {1, 6, 3, 4, 5}, {1, 0, 3, 4, 5}},
                                                Case{"a place is empty", {2, 1, 0, 4, 5}, {2, 1, 0, 0, 0}},
                                                Case{"a card is not there", {1, 99, 3, 4, 5}, {1, 0, 0, 0, 0}},
                                                Case{"the list is short", {5, 2}, {5, 2, 0, 0, 0}}}) {
    SCOPED_TRACE(what);
    Player().UnitList = {{.UnitNo = 7, .MainCardNoList = cards, .CostumeIdList = costumes}};
    BasicInGamePrepareData prepared;
    prepared.SetUnitData(7);
    prepared.SetUnitData(8);  // there is none, which changes nothing
    EXPECT_EQ(prepared.UnitData.UnitNo, 7);
    ASSERT_EQ(prepared.characterUnitData.size(), 5u);
    std::set<int> all;
    for (size_t i = 0; i < 5; ++i) {
      const auto& [character, resources, costume] = prepared.characterUnitData[i];
      all.insert(character);
      if (characters[i]) EXPECT_EQ(character, characters[i]);
      const int usual = character * 100000 + 1;
      EXPECT_EQ(costume, characters[i] && costumes[i] ? costumes[i] : usual);
    }
    EXPECT_EQ(all.size(), 5u);
  }
}

TEST_F(Preparation, BeginsWithTheUsualPlaces) {
  BasicInGamePrepareData& prepared = Session<BasicInGamePrepareData>();
  EXPECT_EQ(prepared.characterUnitData.size(), 5u);
  prepared.SetMusicDataByMasterLivePlay(*MasterLivePlayUtility::FetchMasterLivePlay(20140002));
  prepared.EventId = 3;
  prepared.characterUnitData.clear();
  prepared.ResetData();
  EXPECT_EQ(prepared.LivePlayId, 20110001);
  EXPECT_EQ(prepared.DanceResource + prepared.ScoreResource + prepared.MusicResource, "66cider");
  EXPECT_EQ(prepared.EventId, 3);
  std::string resources;
  for (const auto& place : prepared.characterUnitData)
    resources += Format("{0}/{1}/{2} ", place.characterId, place.resourcesCharacterId, place.costumeId);
  EXPECT_EQ(resources, "0/113/30010000 0/112/30010000 0/114/30010000 0/111/30010000 0/115/30010000 ");
}

// Also when the player knows nobody else yet.
TEST_F(Preparation, StrangersHelpWhoHasTooFew) {
  PlayerData& player = Player();
  player.CharacterList.resize(1);
  player.UnitList = {{.UnitNo = 1, .MainCardNoList = {1, 0, 0, 0, 0}}};
  BasicInGamePrepareData prepared;
  prepared.SetUnitData(1);
  std::set<int> all;
  for (const auto& place : prepared.characterUnitData) all.insert(place.characterId);
  EXPECT_EQ(all, (std::set{1, 2, 3, 4, 5}));
}

TEST_F(Preparation, TheSongDecidesWhoSupports) {
  Player().CardList.push_back({.CardNo = 7, .CardId = 99});  // nobody knows it
  Player().UnitList = {{.UnitNo = 1, .MainCardNoList = {1, 2, 3}}};
  BasicInGamePrepareData prepared;
  prepared.SetMusicDataByMasterLivePlay(*MasterLivePlayUtility::FetchMasterLivePlay(20140002));
  prepared.SetUnitData(1);
  EXPECT_EQ(prepared.MusicAttribute, AttributeType::Pretty);
  EXPECT_EQ(prepared.Difficulty, DifficultyType::Expert);
  EXPECT_EQ(prepared.DanceResource + " " + prepared.MusicResource + " " + prepared.ScoreResource,
            "2 cider cider_expert");
  EXPECT_EQ(prepared.subCardNoList, (std::vector{6, 5, 4, 0, 0, 0, 0, 0, 0, 0}));
}
}  // namespace
}  // namespace Live
