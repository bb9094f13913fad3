/*
 * Lets a simulated player tap a whole round with a known offset and checks that the adjuster finds
 * it. The fingers tremble, slip once and are distracted once, so the test also covers the dropping
 * of far taps. Each case uses a new adjuster, because one can be started only once and keeps its
 * taps.
 */
#include "game/live/tap_timing_adjuster.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/canvas.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "game/data/settings/local_data_manager.h"
#include "game/sound/sound_system.h"
#include "testing/song_player.h"

using namespace Live;
using namespace Live::InGame;

namespace {
void Step() { World::Step(Now.real + Now.delta, false); }

TEST(TapTimingAdjuster, FindsAHiddenOffsetInOneRound) {
  Screen::Open({});
  const std::shared_ptr<const Complex> beat = Load(SongOf("tempo_00"));
  const int oldRate = Now.rate;
  SettingData& settings = LocalDataManager::Instance()->localData.settingData;
  // At 60 frames a second, 0.043 s is 2.58 frames late and gives -3. With a rhythmTiming of 6
  // frames the same fingers are 0.057 s early, or 3.42 frames, and give 3. The last case taps only
  // twice, too few for a result, so it gives 0.
  const struct {
    double offset;  // of his fingers to the music
    int rhythmTiming, frames;
    size_t taps = 32;
  } cases[] = {{0.043, 0, -3}, {-0.021, 0, 1}, {0.043, 6, 3}, {-0.2, 0, 0, 2}};
  for (const auto& [offset, rhythmTiming, frames, taps] : cases) {
    settings.rhythmTiming = rhythmTiming;
    const Ref<TapTimingAdjuster> adjuster = TapTimingAdjuster::Instance();
    adjuster->StartAdjuster(TapTimingAdjuster::AdjustType::Sound);
    size_t next = 0;
    const std::vector<ChartNote>& notes = beat->chart.notes;
    while (!adjuster->IsOver()) {
      Step();
      const double now = SoundSystem::Manager()->ElapsedTimeBgm();
      // Taps are queued half a second ahead, so that even early ones still lie in the future when
      // they are put in.
      for (; next < notes.size() && now > notes[next].time - 0.5; ++next) {
        if (next >= taps) continue;
        const double trembling = next == 7 ? 0.15 : 0.008 * std::sin(double(next) * 2.3);  // once he was distracted
        // Turns a position in the song into real time: with the music at 9.5, a note at 10 is due
        // 0.5 s from now, plus the player's error.
        const double moment = Now.real + notes[next].time + offset + trembling - now;
        const vec2 place = Canvas::UnitsToPixels(notes[next].position);
        const auto tap = [&](double at) {
          Input::Put({.kind = InputEvent::Down, .finger = 1, .position = place, .moment = at});
          Input::Put({.kind = InputEvent::Up, .finger = 1, .position = place, .moment = at + 0.05});
        };
        if (next == 20) tap(moment - 0.25);  // by mistake
        tap(moment);
      }
    }
    EXPECT_EQ(adjuster->HasResult(), taps > 2) << "a stray touch says nothing about him";
    if (taps > 2) EXPECT_NEAR(adjuster->GetDiffAverage(), offset - rhythmTiming / 60.0, 0.002);
    EXPECT_EQ(adjuster->GetDiffAverageFrame(), frames);
    TapTimingAdjuster::RemoveInstance();
    EXPECT_EQ(Now.rate, oldRate);
  }
  // The settings are shared by the whole process, so later tests would otherwise inherit the last
  // case's value.
  settings.rhythmTiming = 0;
}
}  // namespace
