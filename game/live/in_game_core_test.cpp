#include "game/live/in_game_core.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/world.h"
#include "game/sound/sound_system.h"

using namespace Live;
using namespace Live::InGame;

namespace {
class LiveTest : public testing::Test {
 protected:
  LiveTest() {
    Screen::Open({});
    SetFrameRate(60);
    core->Finished.Add(core, [this](InGameCore::Outcome how) { outcome = how; });
  }
  ~LiveTest() override {
    InGameCore::RemoveInstance();
    SoundSystem::RemoveInstance();
    SetFrameRate(30);
    World::Step();
  }
  void Start(const std::string& score) {
    core->parameter.ScoreResource = score;
    core->parameter.MusicResource = "south";
    core->game.notes.isAutoPlay = true;
    core->game.unit.cards = {{{0, 1000, 1000, 1000, 1000, 1000, 500}, AttributeType::Cool}};
    core->StartGame();
  }
  void StepUntil(const std::function<bool()>& holds) {
    for (int i = 0; i < 100000 && !holds(); ++i) World::Step();
    EXPECT_TRUE(holds());
  }
  double Time() const { return core->scoreTime.ElapsedTime(); }

  const Ref<InGameCore> core = InGameCore::Instance();
  std::optional<InGameCore::Outcome> outcome;
};

TEST_F(LiveTest, ASongIsPlayedToItsEnd) {
  int stepsOfJoy = 0;
  core->celebrate = [&]() -> Task {
    while (++stepsOfJoy < 100) co_await NextFrame();
  };
  Start("south_easy");
  StepUntil([&] { return Time() > 10; });
  core->SetPause(true);
  const double rest = Time();
  for (int i = 0; i < 100; ++i) World::Step();
  EXPECT_EQ(Time(), rest);
  EXPECT_EQ(SoundSystem::Manager()->ElapsedTimeBgm(), Now.music);
  core->SetPause(false);
  StepUntil([&] { return outcome.has_value(); });
  EXPECT_EQ(outcome, InGameCore::Outcome::Clear);
  EXPECT_EQ(stepsOfJoy, 100);
  EXPECT_TRUE(core->musicGame.IsFullCombo());
  EXPECT_EQ(core->musicGame.data.GetTimingResultCounts(TimingResultType::Perfect), 94);
}

TEST_F(LiveTest, ASongPlayedAgainBeginsFromItsStartHoweverLongItIsPrepared) {
  Start("south_easy");
  StepUntil([&] { return outcome.has_value(); });
  for (int i = 0; i < 10; ++i) World::Step();
  bool isReady = false;
  core->prepareScene = [&]() -> Task { co_await Until([&] { return isReady; }); };
  Start("south_easy");
  StepUntil([&] { return core->IsPlaying(); });
  for (int i = 0; i < 10; ++i) World::Step();
  EXPECT_EQ(Time(), 0);
  isReady = true;
  StepUntil([&] { return Time() > 0; });
  EXPECT_LT(Time(), 0.1);
}

TEST_F(LiveTest, AHoldOutlastsAPauseAsLongAsItsFinger) {
  constexpr double time = 28, end = 29.25;
  const auto isHeld = [&] {
    for (const NoteBase& note : core->musicGame.notes.activeNoteList)
      if (note.IsPressed()) return true;
    return false;
  };
  for (const vec2 place : {PlayArea::At({0.69f, 0.28f}), vec2(KeyHands::outside, 0)}) {  // a thumb, and a key
    const auto touch = [&](Input::Deed::Kind kind) {
      Input::Put({.kind = kind, .finger = 1, .position = Canvas::UnitsToPixels(place)});
    };
    const auto rest = [&](bool isLifted) {
      core->SetPause(true);
      if (isLifted) touch(Input::Deed::Up);
      for (int i = 0; i < 10; ++i) World::Step();
      core->SetPause(false);
    };
    Start("south_easy");
    core->game.notes.isAutoPlay = false;
    core->StartGame();
    StepUntil([&] { return Time() > time - 0.02; });
    touch(Input::Deed::Down);
    StepUntil([&] { return Time() > time + 0.5; });
    rest(false);
    StepUntil([&] { return Time() > time + 0.7; });
    EXPECT_TRUE(isHeld());
    rest(true);
    EXPECT_FALSE(isHeld());
    EXPECT_LT(Time(), end);
  }
}

TEST_F(LiveTest, NothingStaysBehindAHundredTries) {
  for (int i = 0; i < 100; ++i) {
    Start("south_expert");
    StepUntil([&] { return Time() > 3 + i * 0.01; });
    for (const bool isPaused : {true, true, false}) core->SetPause(isPaused);
    core->OnApplicationFocus(false);
    EXPECT_TRUE(core->IsPaused());
    if (i % 2) core->SetPause(false);
    for (int step = 0; step < i % 5; ++step) World::Step();
    core->Clear();
    EXPECT_FALSE(core->IsPaused() || core->IsPlaying() || SoundSystem::Manager()->IsExistCurrentBgmSource());
    for ([[maybe_unused]] NoteBase& note : core->musicGame.notes.activeNoteList) ADD_FAILURE() << "a note is left";
  }
  EXPECT_FALSE(outcome);
}

TEST_F(LiveTest, WithoutNotesNothingCounts) {
  Start("no_such_song");
  StepUntil([&] { return outcome.has_value(); });
  EXPECT_EQ(outcome, InGameCore::Outcome::NotPlayable);
  EXPECT_FALSE(core->IsPlaying() || SoundSystem::Manager()->IsExistCurrentBgmSource());
}

TEST_F(LiveTest, WhoHasNoLifeLeftIsStopped) {
  Start("south_expert");
  core->game.notes.isAutoPlay = false;
  core->game.unit.damage[size_t(TimingResultType::Miss)] = 100;
  core->StartGame();
  StepUntil([&] { return outcome.has_value(); });
  EXPECT_EQ(outcome, InGameCore::Outcome::GameOver);
  EXPECT_EQ(core->musicGame.data.GetTimingResultCounts(TimingResultType::Miss), 5);
}
}  // namespace
