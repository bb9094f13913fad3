#include "game/live/screens/hud/in_game_ui_manager.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "engine/world.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

using namespace Live;
using namespace Live::InGame;

namespace {
class InGameUIManagerTest : public testing::Test {
 protected:
  void SetUp() override {
    Screen::Open();
    Scene::Active()->SetFrameRate(60);
    board_ = Copy(BuiltIn<GameObject>("live/board"));
    board_->Add<Canvas>();
    const auto manager = board_->Get<InGameUIManager>();
    manager->Follow(game_, stage_);
    const auto skill = [](int card, SkillCategory category) {
      return UnitSkill{.category = category, .cardId = card, .name = "skill", .interval = 1000};
    };
    for (const int card : {1, 2}) skills_.push_back(skill(card, SkillCategory::ScoreUp));
    skills_.push_back(skill(3, SkillCategory::DamageDown));
    game_.OnGameStart(
        {.complex = std::make_shared<Complex>(),
         .unit = {.cards = {{{0, 0, 0, 0, 0, 0, 1000}}}, .skills = skills_, .rankScores = {400, 300, 200, 100}}});
    const TaskHandle reset = manager->StartTask(manager->Reset());
    while (reset) World::Step();
  }
  void TearDown() override {
    board_->Destroy();
    SoundSystem::RemoveInstance();
    World::Step();
  }

  void Play(double seconds) {
    for (const double end = time_ + seconds; time_ < end - 1e-6;) {
      game_.Update(time_ += 1 / 60.0, {});
      World::Step();
    }
  }
  Ref<GameObject> Part(std::string_view path) { return board_->Child("Parts")->Child(path); }

  MusicGameManager game_;
  ScoreEngine stage_;
  std::vector<UnitSkill> skills_;
  Ref<GameObject> board_;
  double time_ = 0;
};

TEST_F(InGameUIManagerTest, AComboIsSeenFromTwoOnAndLeapsAtEachTenth) {
  const Ref<GameObject> number = Part("Combo/Number");
  float usual = 0;
  for (const int combo : {1, 2, 10}) {
    game_.data.ComboCount = combo;
    Play(1 / 60.0);
    EXPECT_EQ(number->IsActive(), combo > 1);
    EXPECT_GT(number->localScale.x, usual);
    usual = combo > 1 ? number->localScale.x : 1;
    Play(1);
    EXPECT_NEAR(number->localScale.x, 1, 0.001f);
  }
  game_.data.ComboCount = 0;
  Play(1 / 60.0);
  EXPECT_FALSE(number->IsActive());
}

TEST_F(InGameUIManagerTest, LifeShowsWhatWasLostUntilItHasFallen) {
  const Ref<GameObject> bar = Part("Life/Bar"), change = Part("Life/Change");
  const float whole = bar->size.x;
  const struct {
    float life;
    Color color;
  } steps[] = {{600, Look::mint}, {400, Look::lemon}, {250, Look::poppy}, {800, Look::mint}};
  float before = whole;
  for (const auto& step : steps) {
    game_.data.Hp = step.life;
    Play(0.1);
    EXPECT_FLOAT_EQ(change->size.x, std::max(before, whole * step.life / 1000)) << step.life;
    Play(3);
    before = whole * step.life / 1000;
    EXPECT_FLOAT_EQ(bar->size.x, before);
    EXPECT_FLOAT_EQ(change->size.x, before);
    EXPECT_EQ(bar->Get<Image>()->color, step.color) << step.life;
  }
}

TEST_F(InGameUIManagerTest, WhatHappensIsHeardOnce) {
  InGameData& data = game_.data;
  const struct {
    std::function<void()> happens;
    std::vector<std::string> cues;
  } moments[] = {
      {[&] { data.ComboCount = 49; }, {}},
      {[&] { data.ComboCount = 51; }, {"combo"}},
      {[&] { data.Hp = 250; }, {"life_low"}},
      {[&] { data.Hp = 200; }, {}},
      {[&] { data.Hp = 0; }, {}},
      {[&] { data.IsFeverMode = true; }, {"fever_start"}},
      {[&] { data.IsFeverMode = false; }, {"fever_end"}},
  };
  for (const auto& moment : moments) {
    moment.happens();
    Play(0.1);
    std::vector<std::string> heard;
    for (const Ref<SoundSourceCue>& sound : World::FindAll<SoundSourceCue>()) heard.push_back(sound->Name());
    EXPECT_EQ(heard, moment.cues) << &moment - moments;
    Play(2);
  }
}

TEST_F(InGameUIManagerTest, TheScoreIsCountedToItsLastPoint) {
  const auto number = Part("Score/Number")->Get<Ui::Digits>();
  for (const int score : {199, 200, 203, 987654, 0}) {
    game_.data.Score = score;
    Play(0.5);
    EXPECT_EQ(number->value, score);
    EXPECT_EQ(Part("Score/Gauge/B")->Get<Image>()->color == kWhite, score >= 200) << score;
  }
}
TEST_F(InGameUIManagerTest, RanksThatNeedNothingAreReachedWithTheSong) {
  game_.data.ScoreRankRate = {4, 3, 2, 1};
  game_.data.FullComboCount = 76;
  for (const int notes : {1, 76}) {
    game_.data.Score = 148 * notes;
    game_.data.timingResultCounts[size_t(TimingResultType::Perfect)] = notes;
    Play(0.5);
    for (const char* rank : {"C", "S"})
      EXPECT_EQ(Part(Format("Score/Gauge/{0}", rank))->Get<Image>()->color == kWhite, notes == 76) << rank << notes;
  }
}

TEST_F(InGameUIManagerTest, SkillsOfOneKindShareASignAndTheNewestComesFirst) {
  const auto seen = [&] {
    std::vector<std::pair<float, std::string>> all;
    for (const Ref<GameObject>& icon : Part("SkillIcons")->Children())
      if (icon->IsActive()) all.emplace_back(icon->localPosition.x, icon->Get<Image>()->sprite->name);
    std::ranges::sort(all);
    return all;
  };
  game_.skillManager.Started(skills_[0]);
  game_.skillManager.Started(skills_[1]);
  game_.skillManager.Started(skills_[2]);
  Play(1);
  const auto all = seen();
  ASSERT_EQ(all.size(), 2);
  EXPECT_EQ(all[0].first, 0);
  EXPECT_EQ(all[1].first, 54);
  game_.skillManager.Ended(skills_[0]);
  Play(1);
  EXPECT_EQ(seen(), all);
  game_.skillManager.Ended(skills_[1]);
  Play(1);
  EXPECT_EQ(seen(), std::vector{all[0]});
}

TEST_F(InGameUIManagerTest, SkillsThatBeginTogetherAreToldOneAfterTheOther) {
  const std::vector<Ref<GameObject>> panels = Part("SkillPanel")->Children();
  ASSERT_EQ(panels.size(), 3);
  std::vector<int> told;
  board_->Get<InGameUIManager>()->SkillShown().Add(&game_, [&](int cardId) { told.push_back(cardId); });
  for (const UnitSkill& skill : skills_) game_.skillManager.Started(skill);
  Play(1);
  for (size_t shown = 0; shown <= panels.size(); ++shown) {
    for (size_t i = 0; i < panels.size(); ++i) EXPECT_EQ(panels[i]->IsActive(), i == shown) << i << " at " << shown;
    EXPECT_EQ(told.size(), std::min(shown + 1, panels.size()));
    Play(2 + 1 / 60.0);
  }
}

TEST_F(InGameUIManagerTest, FeverTimeSpellsItsNameBelowTheCombo) {
  game_.data.ComboCount = 5;
  for (const bool isFever : {false, true, false}) {
    game_.feverManager.FeverChanged(isFever);
    Play(0.5);
    EXPECT_EQ(Part("Combo/Fever")->IsActive(), isFever);
    EXPECT_EQ(Part("Combo/Word")->IsActive(), !isFever);
  }
  // The player gives up in fever time, and begins again.
  game_.feverManager.CheckGotoFeverTime(true);
  Play(0.5);
  game_.OnGameStart(MusicGameParameter(game_.Parameter()));
  time_ = 0;
  Play(0.5);
  EXPECT_FALSE(Part("Combo/Fever")->IsActive());
}
}  // namespace
