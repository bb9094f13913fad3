#include "game/live/notes/in_game_master_utility.h"

#include <gtest/gtest.h>

#include "game/data/settings/local_data_manager.h"
#include "testing/master_tables.h"

using namespace Live;
using namespace Live::InGame;

namespace {
// With the tables of this game, and the cards with which everybody begins.
TEST(InGameMasterUtility, AUnitIsWhatItsCardsAndTheSongMakeOfIt) {
  TestTables tables;
  tables.PutAll();
  std::vector<Api::PlayerCard> cards;
  for (int i = 1; i <= 5; ++i) cards.push_back({.CardNo = i, .CardId = i * 10000 + 101, .Level = 1, .SkillLevel = i});
  InGameLiveParameter live;
  live.LivePlayId = 20110001;
  live.Difficulty = DifficultyType::Expert;
  live.subCardNoList = {4};
  live.UnitData.MainCardNoList = {1, 0, 3, 5};
  live.GuestData = Api::PlayerGuestSummary{.CenterCardId = 20101, .CenterCardLevel = 1};
  const UnitStrength unit = InGameMasterUtility::GetUnitStrength(live, cards);

  ASSERT_EQ(unit.cards.size(), 5u);
  EXPECT_EQ(unit.cards[0].parameters, (std::array<float, 7>{0, 331, 348, 298, 414, 265, 50}));
  EXPECT_EQ(unit.cards[0].attribute, AttributeType::Active);
  EXPECT_EQ(unit.cards[3].attribute, AttributeType::Pretty) << "the guest";
  EXPECT_EQ(unit.cards[4].parameters[size_t(CardParameterType::Life)], 0) << "she only supports";

  using enum SkillCategory;
  const struct {
    SkillCategory category;
    LeaderSkillCategory leader;
    float value, probability, period;
    TimingResultType result;
  } skills[] = {{NONE, LeaderSkillCategory::ParameterUp, 0.1f, 0, 0, TimingResultType::None},
                {ScoreUp, LeaderSkillCategory::NONE, 0.08f, 0.3f, 4, TimingResultType::None},
                {TimingEasy, LeaderSkillCategory::NONE, 0, 0.34f, 4.444f, TimingResultType::Great},
                {Heal, LeaderSkillCategory::NONE, 22, 0.38f, 0, TimingResultType::None},
                {NONE, LeaderSkillCategory::ParameterUp, 0.1f, 0, 0, TimingResultType::None}};
  ASSERT_EQ(unit.skills.size(), std::size(skills));
  for (size_t i = 0; i < std::size(skills); ++i) {
    const UnitSkill& skill = unit.skills[i];
    EXPECT_EQ(skill.category, skills[i].category) << i;
    EXPECT_EQ(skill.leaderCategory, skills[i].leader) << i;
    EXPECT_NEAR(skill.value, skills[i].value, 1e-5) << i;
    EXPECT_NEAR(skill.probability, skills[i].probability, 1e-5) << i;
    EXPECT_NEAR(skill.period, skills[i].period, 1e-5) << i;
    EXPECT_EQ(skill.timingResult, skills[i].result) << i;
  }

  EXPECT_EQ(unit.damage, (std::array<float, 6>{0, 32, 16, 0, 0, 0}));
  EXPECT_NEAR(unit.tensionBonus, 0.2f, 1e-6);
  EXPECT_NEAR(InGameMasterUtility::GetAttributeScoreBonus(AttributeType::Pretty), 0.2f, 1e-6);
  EXPECT_NEAR(InGameMasterUtility::GetCardParameterScoreBonus(CardParameterType::Mental), 0.1f, 1e-6);
  EXPECT_EQ(InGameMasterUtility::GetAttributeScoreBonus(AttributeType::AllMusic), -1);
  EXPECT_EQ(unit.rankScores, (std::array<int, 4>{32500, 24500, 13000, 7900}));
}

TEST(InGameMasterUtility, ALiveIsPlayedAsThePlayerHasSetIt) {
  TestTables tables;
  SettingData& settings = LocalDataManager::Instance()->localData.settingData;
  settings.rhythmTiming = 4;
  settings.iconTiming = -3;
  settings.noteSpeedAdjust = {{20110001, 35}};
  InGameLiveParameter live;
  live.LivePlayId = 20110001;
  const NoteParameter notes = InGameMasterUtility::GetGameParameter(live, {}).notes;
  EXPECT_EQ(notes.noteSpeed, 35);
  EXPECT_EQ(notes.rhythmTiming, 4);
  EXPECT_EQ(notes.iconTiming, -3);
  live.Difficulty = DifficultyType::Tutorial;
  live.InGameType = InGameType::TutorialLive;
  EXPECT_EQ(InGameMasterUtility::GetGameParameter(live, {}).notes.noteSpeed, 80);
  live.Difficulty = DifficultyType::MusicVideo;
  EXPECT_EQ(InGameMasterUtility::GetGameParameter(live, {}).inGameType, InGameType::MV);
  LocalDataManager::RemoveInstance();
}
}  // namespace
