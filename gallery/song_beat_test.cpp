#include "gallery/song_beat.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/detail/document.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/frame.h"
#include "engine/platform/screen.h"
#include "engine/sound/mixer.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/sound/sound_system.h"

using namespace Gallery;

namespace {
// The index of the song's first sample in `heard`. It is found by searching for the samples that play one second later.
int64_t StartOfSong(const std::vector<int>& heard) {
  CueList list;
  EXPECT_TRUE(FromJson(Json(*Files::Read(Files::BuiltIn("sound/music.cue"))), list));
  const auto cue = std::ranges::find(list.cues, "lemon_line", &Cue::name);
  std::vector<int16_t> stereo(2 * 2000);
  Stream(Bank::Open(Files::BuiltIn("sound/music.bank")), *cue).Read(soundRate, 2000, stereo.data());
  std::vector<int> part;
  for (size_t i = 0; i < stereo.size(); i += 2) part.push_back(stereo[i]);
  const auto found = std::search(heard.begin(), heard.end(), part.begin(), part.end());
  EXPECT_NE(found, heard.end());
  return found - heard.begin() - soundRate;
}

// The expected frame of a beat comes from the samples that the mixer has played, not from the clock of the music.
TEST(SongBeats, FlashInTheFrameThatHoldsTheBeat) {
  Screen::Open({});
  World::Step();
  std::vector<int> heard;  // samples of the left channel
  Mixer::Get().listener = [&](const float* stereo, int64_t samples) {
    for (int64_t i = 0; i < samples; ++i) heard.push_back(int(std::lround(stereo[2 * i] * 32768 / Mixer::loudness)));
  };
  // At this volume the samples are those of the file.
  Live::SettingUtility::SaveData().Set(&Live::SettingData::liveBgmVolume, 10);
  Live::SoundSystem::Manager()->bgm.defaultVolume = 1;
  const Ref<Scene> scene = Scene::Load("beat");
  while (!scene->IsLoaded()) World::Step(Now.real + Now.delta, false);
  const Ref<Image> flash = scene->Roots()[0]->GetBelow("Flash")->Get<Image>();
  const Beats beats = World::Find<SongBeat>()->GetBeats();
  EXPECT_EQ(beats.bpm, 148);

  std::vector<std::pair<size_t, size_t>> flashes;  // first sample of the frame of each flash, and of the next frame
  bool isLit = false;
  for (int i = 0; i < 3000 && flashes.size() < 100; ++i) {
    const size_t before = heard.size();
    World::Step(Now.real + Now.delta, false);
    if (isLit) flashes.emplace_back(before, heard.size());
    isLit = flash->color.a == 1;
  }
  ASSERT_EQ(flashes.size(), 100u);
  const auto begin = double(StartOfSong(heard));
  for (size_t beat = 0; beat < 100; ++beat) {
    const double sample = begin + beats.At(int(beat)) * soundRate;
    EXPECT_GE(sample, double(flashes[beat].first) - 1) << beat;
    EXPECT_LT(sample, double(flashes[beat].second) + 1) << beat;
  }
  Mixer::Get().listener = nullptr;
  scene->Unload();
  Live::SoundSystem::RemoveInstance();
  Live::LocalDataManager::RemoveInstance();
  World::Step();
}
}  // namespace
