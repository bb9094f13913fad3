#include <gtest/gtest.h>

#include <cmath>

#include "engine/frame.h"
#include "engine/world.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/test_tables.h"
#include "game/resources/resource_test.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
TEST(SoundInfo, ReadsTheTableAsItIsWritten) {
  SoundInfo::LoadDictionary(
      "\xEF\xBB\xBF"
      "a,5,x,se/one,1 // a comment, too\r\n // nothing\n\n b\nc,?,y\nb,20,late,two,2\nd\n");
  const auto entry = [](const char* name) {
    const SoundInfo* const info = SoundInfo::GetInfo(name);
    return info ? Format("{0} {1} {2} {3}", info->id, info->cue.Text(), info->cuesheet, int(info->category)) : "none";
  };
  EXPECT_EQ(entry("a"), "5 x se/one 1");
  EXPECT_EQ(entry("b"), "20 late two 2");
  EXPECT_EQ(entry("c"), "7 y se 0");
  EXPECT_EQ(entry("d"), "21 d se 0");
  EXPECT_EQ(entry("e"), "none");
}

namespace {
class GameSounds : public testing::Test {
 protected:
  void SetUp() override { manager_ = SoundSystem::Manager(); }
  void TearDown() override {
    SoundSystem::RemoveInstance();
    Steps(1);
  }
  static void Steps(int count) {
    for (int i = 0; i < count; ++i) World::Step(Now.real + Now.delta, false);
  }
  static void Wait(float seconds) { Steps(int(std::ceil(seconds / Now.delta))); }
  static float VolumeOf(const Ref<SoundSourceCue>& source) { return source->Object()->Get<SoundSource>()->volume; }
  Ref<LiveSoundManager> manager_;
};

TEST_F(GameSounds, DoNotDouble) {
  EXPECT_TRUE(manager_->PlaySe("se_001_001"));
  EXPECT_FALSE(manager_->PlaySe("se_001_001"));
  for (int i = 0; i < 2; ++i)
    EXPECT_TRUE(manager_->PlayInGameFixedSE(LiveSoundManager::FixedSoundType::SE_NOTES_PERFECT_A));
  Steps(3);
  const Ref<SoundSourceCue> again = manager_->PlaySe("se_001_001", false, 0.5f);
  ASSERT_TRUE(again);
  manager_->ChangeVolume(SoundType::Se, 4, 10);
  Steps(1);
  EXPECT_FLOAT_EQ(VolumeOf(again), 0.5f * 0.5f * 0.4f);
  Wait(1);
  EXPECT_FALSE(again);
}

TEST_F(GameSounds, FadeFromMusicToMusic) {
  manager_->PlayAdventureBgm(1);
  EXPECT_TRUE(manager_->IsPlayingBGMByName("bgm_001"));
  Wait(0.3f);
  EXPECT_GT(manager_->ElapsedTimeBgm(), 0);
  manager_->PlayAdventureBgm(2);
  manager_->PlayAdventureBgm(1);  // the last word counts
  Wait(1);
  EXPECT_TRUE(manager_->IsPlayingBGMByName("bgm_001"));
  EXPECT_FALSE(manager_->IsPlayingBGMByName("bgm_002"));
  EXPECT_LT(manager_->ElapsedTimeBgm(), 0.8);  // anew
  manager_->PlayAdventureBgm(2);
  manager_->StopBgm(0.1f);  // also what has not begun
  Wait(1);
  EXPECT_FALSE(manager_->IsPlayingBGMByName("bgm_002"));
  EXPECT_EQ(manager_->GetStatusBgm(), SoundSource::Ended);
}

TEST_F(GameSounds, SayOnceWhenTheyHaveFinished) {
  int finished = 0;
  const auto count = [&] { ++finished; };
  manager_->PlayVoice("title_001", 1, manager_, count);
  manager_->PlayVoice("there is no such voice", 1, manager_, count);
  EXPECT_EQ(finished, 1);
  manager_->StopAllVoice();
  EXPECT_EQ(finished, 2);
  manager_->PlayVoice("title_002", 1, manager_, count);
  Wait(6);
  EXPECT_EQ(finished, 3);
}

TEST_F(GameSounds, SpeakForButtonsWhenThePlayerWantsIt) {
  TestTables tables;
  tables.Put<MasterCharacterMessage>({{.CharacterMessageId = 3, .CharacterId = 1, .DecisionSe = "title_001"}});
  manager_->settings.soundEffectId = 3;
  SoundUtility::PlaySe(SEConst::Decision);
  EXPECT_FALSE(manager_->PlaySe("none"));
  EXPECT_TRUE(manager_->PlaySe("se_001_001"));  // was not played
  manager_->StopAllVoice();
}

// A card speaks once its person's voice is there, and the finish is told also before.
TEST_F(GameSounds, SpeakForCardsWhenTheyAreDownloaded) {
  TestTables tables;
  tables.PutAll();
  ResourceServer server;
  for (const char* key : {"by_platform/sound/voice_001.cue", "by_platform/sound/voice_001.bank"}) {
    const auto file =
        Files::Read(Files::BuiltIn("") + "/../served/" + ResourceManagerLogic::GetResourceUrlFileName(key));
    ASSERT_TRUE(file) << key;
    server.Put(key, *file);
  }
  ASSERT_TRUE(server.BringUpToDate());
  int finished = 0, ready = 0;
  const Speech speech{.asking = manager_, .finished = [&] { ++finished; }};
  manager_->PlayCardVoice(10101, LiveSoundManager::CardVoiceType::Home1, speech);
  EXPECT_EQ(finished, 1);
  manager_->StartTask(manager_->CheckCardVoiceDownload({10101, 10201}, [&] { ++ready; }));
  ASSERT_TRUE(server.StepUntil([&] { return ready; }));
  manager_->PlayCardVoice(10101, LiveSoundManager::CardVoiceType::Home1, speech);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(LiveSoundManager::GetCardVoiceMessage(10101, LiveSoundManager::CardVoiceType::Home1).empty());
  Wait(10);
  EXPECT_EQ(finished, 2);
  VX::VX_ResourceManager::RemoveInstance();
  Steps(1);
}

// A hundred lives: each begins at once, however the last one ended, and its clock is that of what is heard.
TEST_F(GameSounds, LeadALive) {
  manager_->PlayAdventureBgm(1);
  Wait(0.2f);
  double worst = 0, late = 0;
  for (int i = 0; i < 100; ++i) {
    const float from = float(i % 7) * 9;
    manager_->PlayDance(i % 2 ? "lemon_line" : "south", from);
    EXPECT_TRUE(manager_->IsPlayingBGMByName(i % 2 ? "dance_lemon_line" : "dance_south"));
    double begun = 0, before = 0;
    for (int frame = 0; frame < 8; ++frame) {
      Steps(1);
      const double at = manager_->ElapsedTimeBgm();
      EXPECT_GE(at, before);
      before = at;
      if (!at) continue;
      if (!begun) begun = Now.real - (at - from), late = std::max(late, at - from);
      worst = std::max(worst, std::abs(at - from - (Now.real - begun)));
      EXPECT_EQ(at, Now.music);
    }
    EXPECT_GT(begun, 0);
  }
  EXPECT_LT(worst, 0.0005);
  EXPECT_LT(late, 0.1);
}
}  // namespace
}  // namespace Live
