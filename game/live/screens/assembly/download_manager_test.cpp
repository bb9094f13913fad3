#include <algorithm>

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/marathon_events.h"
#include "game/data/master/tables/songs.h"
#include "game/live/screens/assembly/download_manager_debug.h"
#include "game/live/screens/assembly/resolution.h"
#include "game/resources/loading/resource_manager.h"
#include "testing/played_game.h"
#include "testing/resource_files.h"

namespace Live::InGame {
namespace {
using DownloadManager::FilesOf, DownloadManager::ResourceType;
struct SongFiles : PlayedGame {};

TEST_F(SongFiles, AreFetchedAndDeletedTogether) {
  ASSERT_TRUE(LogIn());
  InGameLiveParameter song;
  song.SetMusicDataByMasterLivePlay(*MasterDataDatabase::FetchOne<&MasterLivePlay::MusicId>(1));
  const std::vector<std::string> files = FilesOf(ResourceType::All2D, song);
  ASSERT_FALSE(files.empty());
  EXPECT_GT(FilesOf(ResourceType::All, song).size(), files.size());

  const auto count = [&] {
    return size_t(std::ranges::count_if(
        files, [](const std::string& file) { return VX::VX_ResourceManager::Instance()->ExistsAsset(file); }));
  };
  const auto tool = GameObject::Make("Tool")->Add<DownloadManagerDebug>();
  bool isDone = false;
  tool->DownloadInGame(ResourceType::All2D, [&] { isDone = true; });
  ASSERT_TRUE(Until([&] { return isDone; }));
  EXPECT_EQ(count(), files.size());
  tool->RemoveInGame(ResourceType::All2D);
  EXPECT_EQ(count(), 0u);
  isDone = false;
  tool->RemoveInGame(ResourceType::Skill, [&] { isDone = true; });
  EXPECT_TRUE(isDone) << "an empty set is deleted at once";
}

TEST_F(SongFiles, HaveThePicturesOfAnEventThatBeginsDuringTheSong) {
  ASSERT_TRUE(LogIn());
  InGameLiveParameter song;
  song.SetMusicDataByMasterLivePlay(*MasterDataDatabase::FetchOne<&MasterLivePlay::MusicId>(1));
  const auto* const event = MasterDataDatabase::FetchOne<&MasterMarathonConfig::EventId>(17000121);
  ServerClock::SetLatestServerTime(event->StartTime - 60);
  StepFrames(1);
  EXPECT_TRUE(std::ranges::count(FilesOf(ResourceType::All2D, song), "event/evt_bg/evt_bg_17000121"));
}

// The server knows the notes that a chart had before.
TEST_F(SongFiles, AreThoseOfTheProgramWhenCorrectedOnesCannotBeHad) {
  ASSERT_TRUE(LogIn());
  std::vector<LIVE_ServerAssetData> files = ServerFileManager::Instance()->GetAllDataList();
  for (LIVE_ServerAssetData& file : files)
    if (file.key.starts_with("common/score/")) file.hash = std::string(40, '0');
  WriteFileList(Files::Saved("list"), files);
  ASSERT_TRUE(ServerFileManager::Instance()->Replace(Files::Saved("list")));
  InGameLiveParameter song;
  song.SetMusicDataByMasterLivePlay(*MasterDataDatabase::FetchOne<&MasterLivePlay::MusicScoreResource>("south_easy"));
  EXPECT_TRUE(DownloadManager::IsPlayable(song));
}

TEST(Resolution, ACanvasFillsThePictureOfItsCamera) {
  Screen::Open({});
  const auto camera = GameObject::Make("Camera")->Add<Camera>();
  camera->fieldOfView = 90;
  const Ref<GameObject> canvas = GameObject::Make("Canvas");
  canvas->SetPosition({0, 0, 10});
  Resolution::ResolutionCanvas(*canvas, *camera, {1280, 720});
  EXPECT_EQ(canvas->size, vec2(1280, 720));
  EXPECT_NEAR(canvas->localScale.y, 20.0f / 720, 1e-4f);
  EXPECT_NEAR(canvas->localScale.x, canvas->localScale.y, 1e-4f);
  for (const Ref<GameObject>& made : {camera->Object(), canvas}) made->Destroy();
  World::Step();
}
}  // namespace
}  // namespace Live::InGame
