#include "game/app/flow/loading/loading_manager.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/loading/download_screens.h"
#include "game/ui/popup/modal_manager.h"
#include "testing/resource_server.h"

namespace Live {
namespace {
class LoadingManagerTest : public testing::Test {
 protected:
  LoadingManagerTest() {
    Screen::Open({});
    server_.Put("big", std::string(300'000, 'b'));
    server_.Put("small", "s");
    EXPECT_TRUE(server_.BringUpToDate());
    loading_ = GameSystem::Instance()->LoadingManager();
  }
  ~LoadingManagerTest() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  const TestFolder folder_;
  ResourceServer server_;
  Ref<LoadingManager> loading_;
};

TEST_F(LoadingManagerTest, ShowsAScreenAsLongAsAnybodyNeedsIt) {
  using enum LoadingScreenType;
  loading_->SetActive(LoadingType::SceneLoadSimple, true);
  loading_->SetActive(LoadingType::WakeUpProcess, true);
  loading_->SetActive(LoadingType::WakeUpProcess, true);
  loading_->SetActive(LoadingType::SceneLoadSimple, false);
  EXPECT_TRUE(loading_->IsUsed(Loading));
  EXPECT_FALSE(loading_->IsUsed(LoadingBg));
  loading_->SetActive(LoadingType::Server, false);  // was never shown
  EXPECT_TRUE(loading_->IsUsed(Loading));
  loading_->SetActive(LoadingType::WakeUpProcess, false);
  EXPECT_FALSE(loading_->IsUsed(Loading));
}

TEST_F(LoadingManagerTest, DownloadsWhatIsMissingBehindOneScreen) {
  const auto screen = loading_->FindScreen<MultipleProgressScreen>();
  const auto lines = screen->Object()->GetBelow<Ui::FillingLines>(Search::All);
  std::vector<bool> ends;
  for (const bool isMissing : {true, false}) {
    loading_->MultipleDownload({"big", "small"}, [&](bool isThere) { ends.push_back(isThere); });
    bool wasShown = false;
    EXPECT_TRUE(StepUntil([&] {
      wasShown = wasShown || loading_->IsUsed(LoadingScreenType::MultipleProgress);
      return ends.size() == (isMissing ? 1u : 2u);
    }));
    EXPECT_TRUE(ends.back());
    EXPECT_EQ(wasShown, isMissing);
    float share = 0;
    for (int i = 0; i < 90; ++i) {
      World::Step();
      EXPECT_GE(lines->share, share);
      share = lines->share;
    }
    EXPECT_FALSE(screen->Object()->IsActive());
    EXPECT_FALSE(VX::VX_UI_ModalManager::Instance()->IsActiveModal());
  }
  loading_->DownloadSong(7, {"small"}, nullptr);
  EXPECT_EQ(screen->musicId, 0) << "nothing is missing, and the next files belong to no song";
}

TEST_F(LoadingManagerTest, EndsADownloadWithTheFirstFileThatIsGivenUp) {
  server_.readsErrors = server_.isSlow = true;
  server_.Break("small", ResourceServer::Fault::Damage, 1);
  std::vector<bool> ends;
  loading_->MultipleDownload({"big", "small"}, [&](bool isThere) { ends.push_back(isThere); });
  ASSERT_TRUE(StepUntil([&] { return server_.Asked("big") && server_.Asked("small"); }));
  server_.isSlow = false;
  ASSERT_TRUE(StepUntil([&] { return bool(server_.confirm); }));
  EXPECT_TRUE(ends.empty());
  server_.confirm(false);
  EXPECT_TRUE(StepUntil([&] { return !ends.empty(); }));
  StepFrames(90);
  EXPECT_EQ(ends, std::vector{false});
  EXPECT_FALSE(loading_->IsUsed(LoadingScreenType::MultipleProgress));
  EXPECT_FALSE(VX::VX_UI_ModalManager::Instance()->IsActiveModal());
}

TEST_F(LoadingManagerTest, AsksWhetherToWaitForADownloadThatHardlyMoves) {
  for (const auto fault : {ResourceServer::Fault::Silence, ResourceServer::Fault::Drops})
    for (const bool waits : {true, false}) {
      SCOPED_TRACE(testing::Message() << int(fault) << waits);
      const std::string big = "big" + std::to_string(int(fault)) + std::to_string(waits), small = "small" + big;
      server_.Put(big, std::string(300'000, 'b'));
      server_.Put(small, "s");
      ASSERT_TRUE(server_.BringUpToDate());
      server_.Break(big, fault, 1);
      server_.isFaulty = true;
      std::vector<bool> ends;
      loading_->MultipleDownload({big, small}, [&](bool isThere) { ends.push_back(isThere); });
      const auto isThere = [](const std::string& key) { return VX::VX_ResourceManager::Instance()->ExistsAsset(key); };
      ASSERT_TRUE(ResourceServer::StepUntil([&] { return isThere(small); }));
      const double begun = Now.real;
      Ref<CommonPopup> question;
      ASSERT_TRUE(engine::StepUntil([&] {
        question = World::Find<CommonPopup>();
        return question && question->CurrentState() == CommonPopup::PopupState::Active;
      }));
      EXPECT_NEAR(Now.real - begun, 10, 1);
      EXPECT_TRUE(ends.empty());
      question->Object()->GetBelow(waits ? "Yes" : "No")->Get<Button>()->Clicked();
      if (waits) server_.isFaulty = false;
      ASSERT_TRUE(ResourceServer::StepUntil([&] { return !ends.empty() && !question; }));
      EXPECT_EQ(ends, std::vector{waits});
      EXPECT_EQ(isThere(big), waits);
      EXPECT_TRUE(isThere(small)) << "what has come stays";
      server_.isFaulty = false;
      StepFrames(90);
      EXPECT_FALSE(VX::VX_UI_ModalManager::Instance()->IsActiveModal());
    }
}
}  // namespace
}  // namespace Live
