// The whole game with its server in one process, for tests that play it:
//
//   struct ShopTest : PlayedGame {};
//   TEST_F(ShopTest, SellsRoom) {
//     ASSERT_EQ(Go({{"HomeScene", "Menu"}, {"ShopScene"}}), "");
//   }
#pragma once

#include <set>

#include "engine/device.h"
#include "engine/job.h"
#include "engine/platform/screen.h"
#include "engine/text.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/app/startup/project_initializer.h"
#include "game/app/startup/wake_up_manager.h"
#include "game/characters/character_manager.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/settings/local_data_manager.h"
#include "game/devtools/auto_player.h"
#include "game/live/screens/assembly/download_manager.h"
#include "game/stage/render_system.h"
#include "game/ui/lists/cells.h"
#include "testing/frames.h"
#include "testing/harbor.h"

namespace Live {
struct PlayedGame : testing::Test {
  PlayedGame() {  // each test has a new player
    LocalDataManager::Instance()->DeleteSave();
    DataManager::Instance()->SetUuid("");
  }
  void SetUp() override {
    Screen::Open({});
    ProjectInitializer::Initialize();
  }
  void TearDown() override {
    harbor->server.SetFaults({.times = 0});
    if (const auto scene = GameManager::Instance()->currentScene) scene->Object()->GetScene()->Unload();
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    VX::SingletonBase::RemoveAllSingleton();
    StepFrames(2);  // the first one closes files, and their assets end with the second
  }

  void Restart() {  // the same player on the same device
    TearDown();
    Device::ForgetSavedFiles();
    SetUp();
  }

  // Makes frames until the condition holds: as fast as possible, but no faster than real time while something loads,
  // and none while a worker thread is busy. So a slow machine takes no more of the game's time to decode a picture.
  // False: `patience` seconds of the game have passed.
  static bool Until(auto holds, double patience = 60) {
    const auto clock = [began = std::chrono::steady_clock::now()] {
      return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    };
    double from = Now.real;
    const double end = Now.time + patience;
    while (!holds()) {
      if (Now.time > end) return false;
      AwaitWorkers();
      if (!IsWorkUnderWay()) from = Now.real - clock();
      while (IsWorkUnderWay() && Now.real + Now.delta > from + clock())
        std::this_thread::sleep_for(std::chrono::microseconds(100));
      World::Step(Now.real + Now.delta, false);
    }
    return true;
  }
  static std::string Scene() {  // empty during a change
    const Ref<GameManager> game = GameManager::Instance();
    return game->IsChanging() ? "" : game->CurrentSceneName();
  }
  static bool Comes(const std::string& scene) {
    const bool isThere = Until([&] { return Scene() == scene; });
    EXPECT_TRUE(isThere) << scene << " does not come, but " << Scene();
    return isThere;
  }
  static bool IsToldSomething() { return World::Find<CommonPopup>() && !World::Find<CommonPopup>()->IsBusy(); }
  static bool Chooses(const char* button) {  // in the dialog that tells him something
    if (!Until(IsToldSomething)) return false;
    const Ref<CommonPopup> popup = World::Find<CommonPopup>();
    popup->Object()->GetBelow(button)->Get<Button>()->Clicked();
    return Until([=] { return !popup; });
  }
  // An existing or new player, without the screens of the start.
  static bool LogIn() {
    bool isReady = false;
    WakeUpManager::Instance()->LogIn([&] { isReady = true; });
    return Until([&] { return isReady; });
  }
  // What a player would call the state of a page: the texts, the switches that are on, and who is there.
  static std::set<std::string> Seen() {
    std::set<std::string> seen;
    for (const auto& one : World::FindAll<Toggle>())
      if (one->IsOn()) seen.insert(one->Object()->name + " is on");
    for (const auto& one : World::FindAll<Text>()) {
      const Ref<VX::VX_ScrollViewCellBase> cell = one->Object()->GetAbove<VX::VX_ScrollViewCellBase>();
      if ((!cell || cell->IsActiveCell()) && one->Object()->Parent()->name != "Speech") seen.insert(one->text);
    }
    for (const auto& unit : RenderSystem::Instance()->GetCharacterManager()->characterUnits)
      if (!unit->IsFree() && unit->Object()->IsActiveInHierarchy())
        seen.insert(Format("idol {0}", unit->CharacterIndex));
    return seen;
  }
  // All files of the prepared live. False: without some of them it cannot be played.
  static bool DownloadLive() {
    InGameLiveParameter live;
    live.LoadPrepareData(Session<BasicInGamePrepareData>());
    const Ref<GameManager> game = GameManager::Instance();
    const TaskHandle download = game->StartTask(InGame::DownloadManager::Download(live, true, game));
    return Until([&] { return !download; }) && InGame::DownloadManager::IsPlayable(live);
  }
  // An automatic player goes this way. Returns the reason why he has stopped, or nothing.
  static std::string Go(std::vector<AutoPlayer::Step> way) {
    const Ref<AutoPlayer> player = GameObject::Make("Player")->Add<AutoPlayer>();
    player->Object()->KeepBeyondScenes();
    std::string failure;
    bool isOver = false;
    player->StartTask([&, way = std::move(way)]() -> Task {
      try {
        co_await player->Go(way);
      } catch (const std::exception& e) {
        failure = e.what();
      }
      isOver = true;
    });
    if (!Until([&] { return isOver; }, 600)) failure = "it takes too long";
    player->Object()->DestroyNow();
    return failure;
  }

  static void SetUpTestSuite() { harbor = new Harbor; }
  static void TearDownTestSuite() { delete harbor; }
  static inline Harbor* harbor = nullptr;
};
}  // namespace Live
