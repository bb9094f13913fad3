#include "game/live/notes/picture/note_field.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <ranges>

#include <glm/geometric.hpp>

#include "engine/platform/screen.h"
#include "engine/sound/mixer.h"
#include "engine/world.h"
#include "game/live/notes/picture/note_sounds.h"
#include "game/sound/sound_system.h"

using namespace Live;
using namespace Live::InGame;

namespace {
class NoteFieldTest : public testing::Test {
 protected:
  void SetUp() override {
    Screen::Open();
    Scene::Active()->SetFrameRate(60);
    notes_ = Copy(BuiltIn<GameObject>("live/notes"));
    field_ = notes_->GetBelow<NoteField>();
    field_->Follow(game_);
    notes_->GetBelow<NoteSounds>()->Follow(game_);
  }
  void TearDown() override {
    notes_->Destroy();
    SoundSystem::RemoveInstance();
    for (int i = 0; i < 3; ++i) World::Step();  // until its sounds have faded
  }

  void Play(std::vector<ChartNote> notes, NoteParameter parameter, std::vector<ChartCall> calls = {}) {
    auto complex = std::make_shared<Complex>();
    complex->chart.calls = std::move(calls);
    complex->chart.notes = std::move(notes);
    game_.OnGameStart({.complex = complex, .notes = parameter});
  }
  const Shape& ShapeAt(double time) {
    game_.Update(time, {});
    shape_.Clear();
    field_->Build(shape_);
    return shape_;
  }

  MusicGameManager game_;
  Ref<GameObject> notes_;
  Ref<NoteField> field_;
  Shape shape_;
};

// Of a single tap the ring is drawn first, the head last.
float GapBetweenRingAndRim(const Shape& shape, vec2 place) {
  const auto far = [&](const Shape::Corner& corner) { return glm::distance(vec2(corner.position), place); };
  const float ring = (far(shape.corners[0]) + far(shape.corners[1])) / 2;
  const float picture = far(shape.corners.back()) / std::sqrt(2.0f);
  return ring - picture * 52 / 64;  // a head is 104 wide in a picture of 128
}

TEST_F(NoteFieldTest, RingsCloseEvenlyAndMeetTheRimAtTheMomentOfTheNote) {
  using enum SettingConst::RhythmIconSize;
  const ChartNote note{.time = 10, .position = {-300, 120}};
  for (const float speed : {10.0f, 80.0f, 100.0f})
    for (const auto size : {Small, Medium, Large})
      for (const double timing : {0.0, -7.0}) {
        field_->iconSize = size;
        const NoteParameter parameter{.noteSpeed = speed, .rhythmTiming = timing};
        Play({note}, parameter);
        const double moment = 10 + timing / 60.0, approach = parameter.ApproachTime();
        const float half = GapBetweenRingAndRim(ShapeAt(moment - approach / 2), note.position);
        const float tenth = GapBetweenRingAndRim(ShapeAt(moment - approach / 10), note.position);
        EXPECT_GT(half, 20);
        EXPECT_NEAR(tenth, half / 5, 0.05f);
        EXPECT_NEAR(GapBetweenRingAndRim(ShapeAt(moment), note.position), 0, 0.05f);
      }
}

TEST_F(NoteFieldTest, WordsLeaveFacesFree) {
  const vec2 above(0, 92);
  for (const float radius : {0.0f, 60.0f}) {
    field_->faces = [=] { return SeenFaces{{{above, radius}}}; };
    Play({{.time = 4}}, {.isAutoPlay = true});
    for (const double time : {3.9, 4.0, 4.1}) ShapeAt(time);
    vec2 word{0};  // is drawn last
    for (const Shape::Corner& corner : shape_.corners | std::views::reverse | std::views::take(4))
      word += vec2(corner.position) / 4.0f;
    EXPECT_EQ(glm::distance(word, above) < 1, radius == 0);
  }
}

TEST_F(NoteFieldTest, NothingStaysBehind) {
  const std::vector<ChartNote> notes = {
      {.time = 4, .position = {-300, 0}, .isDual = true, .isStar = true},
      {.type = NotesType::Long, .time = 4, .duration = 0.5, .position = {300, 0}, .isDual = true},
      {.type = NotesType::Trace, .time = 5, .duration = 0.5, .position = {0, 0}, .path = {{0, 0}, {90, 0}, {99, 50}}},
      {.type = NotesType::Rush, .time = 6, .position = {0, 0}, .taps = 3, .tapInterval = 0.2}};
  for (const bool isAutoPlay : {true, false}) {
    Play(notes, {.isAutoPlay = isAutoPlay});
    for (int frame = 0; frame < 8 * 60; ++frame) ShapeAt(frame / 60.0);
    EXPECT_TRUE(ShapeAt(8).corners.empty());

    Play(notes, {.isAutoPlay = isAutoPlay});
    for (int frame = 0; frame < 4.3 * 60; ++frame) ShapeAt(frame / 60.0);
    EXPECT_FALSE(shape_.corners.empty());
    game_.MusicEnd();
    EXPECT_TRUE(ShapeAt(4.4).corners.empty()) << "given up";
    Play({{.time = 60}}, {});
    EXPECT_TRUE(ShapeAt(3.5).corners.empty()) << "and played again";
  }
}

class NoteSoundsTest : public NoteFieldTest {
 protected:
  void SetUp() override {
    NoteFieldTest::SetUp();
    Mixer::Get().listener = [&](const float* stereo, int64_t samples) {
      for (int64_t i = 0; i < 2 * samples; ++i) loudest_ = std::max(loudest_, std::abs(stereo[i]));
    };
  }
  void TearDown() override {
    Mixer::Get().listener = nullptr;
    NoteFieldTest::TearDown();
  }
  float Hear(int frames, bool isPaused = false) {
    loudest_ = 0;
    while (frames--) {
      if (!isPaused) game_.Update(time_ += 1 / 60.0, {});
      World::Step();
    }
    return loudest_;
  }

 private:
  double time_ = 3;
  float loudest_ = 0;
};

TEST_F(NoteSoundsTest, HitsAreHeardAtOnceAndAHoldIsSilentInAPause) {
  Play({{.type = NotesType::Long, .time = 4.001, .duration = 2}}, {.isAutoPlay = true});
  EXPECT_EQ(Hear(60), 0);
  EXPECT_GT(Hear(2), 0.01f) << "in the frame of the hit, or as soon as that is mixed";
  Hear(40);
  EXPECT_GT(Hear(10), 0.001f) << "while it is held";
  Hear(5, true);
  EXPECT_EQ(Hear(30, true), 0) << "while the song rests";
  EXPECT_GT(Hear(10), 0.001f) << "and again";
  Hear(120);
  EXPECT_EQ(Hear(30), 0) << "when it is over";
}

TEST_F(NoteSoundsTest, EveryHitHasTheSoundOfItsJudgement) {
  const ChartNote trace{
      .type = NotesType::Trace, .time = 5.6, .duration = 0.4, .position = {0, 0}, .path = {{0, 0}, {80, 0}, {160, 0}}};
  Play({{.time = 4, .isDual = true},
        {.time = 4, .isDual = true},
        {.type = NotesType::Rush, .time = 4.2, .taps = 3, .tapInterval = 0.2},
        {.type = NotesType::Long, .time = 5, .duration = 0.4},
        trace},
       {.isAutoPlay = true});
  std::map<std::string, int> heard;
  std::map<int, double> positions;  // a source plays one sound after another
  for (int frame = 0; frame < 200; ++frame) {
    Hear(1);
    for (const Ref<SoundSourceCue>& cue : World::FindAll<SoundSourceCue>()) {
      double& before = positions.try_emplace(cue.Number(), 1e9).first->second;
      if (cue->ElapsedTime() < before) ++heard[cue->Name()];
      before = cue->ElapsedTime();
    }
  }
  const auto sounds = SoundSystem::Manager();
  const auto count = [&](const Ref<SoundSourceCue>& alike) { return heard[alike->Name()]; };
  EXPECT_EQ(count(sounds->PlayTapSE(TimingResultType::Perfect)), 7);
  using enum FixedSoundConst::FixedSoundType;
  EXPECT_EQ(count(sounds->PlayInGameFixedSE(SE_TRACE_OTHER_01_01)), 1);
  EXPECT_EQ(count(sounds->PlayInGameFixedSE(SE_NOTES_LONG_END)), 2);
}

TEST_F(NoteSoundsTest, TheAudienceCallsInItsPartOfTheSong) {
  Play({}, {}, {{.time = 4.001, .cue = FixedSoundConst::CALL_SECRET_01, .endTime = 12}});
  EXPECT_EQ(Hear(60), 0);
  EXPECT_GT(Hear(60), 0.01f);
  Hear(6 * 60);
  EXPECT_GT(Hear(50), 0.01f) << "longer than its cue";
  Hear(20);
  EXPECT_EQ(Hear(30), 0);
}
}  // namespace
