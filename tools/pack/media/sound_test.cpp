#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/files.h"
#include "engine/sound/cue_sheet.h"
#include "tools/pack/mistakes.h"
#include "tools/pack/packing.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {
class CuePacking : public testing::Test {
 protected:
  void SetUp() override {
    fs::create_directories(root_ / "content");
    fs::current_path(root_ / "content");
  }
  void TearDown() override {
    fs::current_path("/");
    fs::remove_all(root_);
  }
  static void WriteTone(const char* path, int format, int64_t length, int rate = soundRate) {
    SF_INFO about{0, rate, 1, format, 0, 0};
    SNDFILE* file = sf_open(path, SFM_WRITE, &about);
    for (int64_t i = 0; i < length; ++i) {
      const float sample = Tone(i);
      sf_write_float(file, &sample, 1);
    }
    sf_close(file);
  }
  static float Tone(int64_t i) { return 0.5f * float(std::sin(double(i) * 2 * M_PI / 96)); }
  const fs::path root_ = fs::temp_directory_path() / ("cue_packing_test_" + std::to_string(getpid()));
};

TEST_F(CuePacking, MakesSheetsThatThePlayerReads) {
  WriteTone("song.opus", SF_FORMAT_OGG | SF_FORMAT_OPUS, 20000);
  WriteTone("hold.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 9600);
  std::ofstream("a.cues.json")
      << R"({"streams": [{"file": "song.opus", "gain": 0.5, "bpm": 96, "loopStart": 7, "loopEnd": 19999}],
      "effects": [{"file": "hold.wav", "name": "held", "loops": true}]})";
  pack::PackAll("../out");
  EXPECT_TRUE(pack::TakeMistakes().empty());
  CueList list;
  ASSERT_TRUE(FromJson(Files::Read("../out/a.cue").value_or(""), list));
  ASSERT_EQ(list.cues.size(), 2u);
  const auto bank = Bank::Open("../out/a.bank");
  EXPECT_EQ(MistakeIn(list, bank->Size()), "");
  const Cue &held = list.cues[0], &song = list.cues[1];
  EXPECT_EQ(song.name, "song");
  EXPECT_EQ(song.length, 20000);
  EXPECT_EQ(song.loopStart, 7);
  EXPECT_EQ(song.loopEnd, 19999);
  EXPECT_EQ(song.gain, 0.5f);
  EXPECT_EQ(song.bpm, 96);
  EXPECT_EQ(song.size, int64_t(fs::file_size("song.opus")));

  EXPECT_EQ(held.name, "held");
  EXPECT_TRUE(held.isEffect);
  EXPECT_EQ(held.loopEnd - held.loopStart, 9600);
  std::vector<int16_t> samples(size_t(2 * held.length));
  Stream(bank, held).Read(0, held.length, samples.data());
  for (int64_t i = 100; i < held.loopEnd; ++i)  // the seam is as clean as the rest
    ASSERT_NEAR(samples[size_t(2 * i)] / 32768.0, Tone(i), 0.02) << i;

  WriteTone("hold.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 4800);
  EXPECT_EQ(pack::PackAll("../out"), 1u) << "a sheet changes with its sounds";
}

TEST_F(CuePacking, SaysWhatIsWrongAndWhere) {
  WriteTone("tap.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 4800);
  WriteTone("old.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 4800, 44100);
  std::ofstream("a.cues.json") << "{\"effects\": [{\"file\": \"tap.wav\"},\n{\"file\": \"none.wav\"},\n"
                                  "{\"file\": \"old.wav\"}],\n\"streams\": [{\"file\": \"./tap.wav\"}]}";
  pack::PackAll("../out");
  EXPECT_FALSE(fs::exists("../out/a.cue"));
  EXPECT_EQ(pack::TakeMistakes(), (std::set<std::string>{
                                      "a.cues.json:2: none.wav: System error : No such file or directory.",
                                      "a.cues.json:3: old.wav: it is not at 48000 Hz",
                                      "a.cues.json:4: there are two cues tap",
                                  }));
}
}  // namespace
