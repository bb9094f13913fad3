#include "game/app/flow/game_manager.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "engine/camera.h"
#include "engine/job.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/program.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/ui_scene.h"
#include "game/framework/utility/string_utility.h"
#include "game/resources/asset_bundle_manager.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/resource_server.h"
#include "testing/things.h"

namespace Live {
namespace {
int asked = 0, ended = 0;  // dialogs

// Leads to another room, back, nowhere, or to a question.
class Door : public Component {
  FIELDS_OF(Door, Component, to)

 public:
  std::string to;
  void Awake() override { Object()->Get<Button>()->Clicked.Add(this, &Door::Go); }

 private:
  void Go() {
    if (to == "back") return void(GameManager::Instance()->BackScene());
    if (to != "ask") return GameManager::Instance()->ChangeScene(to);
    ++asked;
    const auto popup = CommonPopup::Create();
    popup->ClosedEvent.Add(GameManager::Instance(), [] { ++ended; });
    popup->Ask("?", nullptr);
  }
};
REGISTER(Door)

// The player reads its errors.
class ToldServer : public ResourceServer {
 public:
  bool ShowError(const VX::DownloadError& error, std::function<void(bool isAgain)> answer) override {
    GameSystem::Instance()->OpenRetryPopup(error, std::move(answer));
    return true;
  }
};

class GameManagerTest : public testing::Test {
 protected:
  void SetUp() override {
    Screen::Open({});
    for (const char* room : {"RoomA", "RoomB", "RoomC", "FarRoom"}) Serve(room);
    ASSERT_TRUE(server_.BringUpToDate());
    manager_ = GameManager::Instance();
    manager_->ChangeScene("RoomA");
    Settle();
    resourceHost = &server_;  // in place of the session, which came with the first scene
    ASSERT_EQ(manager_->CurrentSceneName(), "RoomA");
    asked = ended = 0;
  }
  void TearDown() override {
    manager_->currentScene->Object()->GetScene()->Unload();
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
    resourceHost = nullptr;
  }
  void Serve(const std::string& room) {
    std::string doors;
    int at = 0;
    for (const char* to : {"RoomA", "RoomB", "RoomC", "RoomD", "back", "ask"}) {
      doors += Format(R"({0}{{"name": "{1}", "position": [{2}, {3}, 0], "size": [420, 350],
                        "components": [{{"is": "Button"}}, {{"is": "Door", "with": {{"to": "{1}"}}}}]}})",
                      at ? "," : "", to, at % 3 * 426 - 426, at / 3 * 360 - 180);
      ++at;
    }
    PackedDirectory directory;
    directory.entries.push_back(
        {.kind = "scene",
         .name = room,
         .about = Json(R"({"objects": [{"name": "Room", "components": [{"is": "UIScene"}], "children": [
           {"name": "View", "components": [{"is": "Canvas"}], "children": [)" +
                       doors + "]}]}]}")});
    server_.Put("scenes/" + HXBase::Utility::StringUtility::ToLower(room), Hidden(BeginPacked(directory)));
  }
  static void Step() {
    World::Step();
    if (IsWorkUnderWay()) std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
  void Settle() {
    StepFrames(2);
    EXPECT_TRUE(StepUntil([this] { return !manager_->IsChanging(); }));
    StepFrames(60);
  }
  static void Finger(InputEvent::Kind kind, vec2 units) {
    Input::Put({.kind = kind, .position = Canvas::UnitsToPixels(units)});
  }
  void Tap(const char* door) {
    const auto object = World::Find(door);
    ASSERT_TRUE(object) << door;
    for (const auto kind : {InputEvent::Down, InputEvent::Up}) {
      Finger(kind, object->localPosition);
      Step();
    }
  }
  const TestFolder folder_;
  ToldServer server_;
  Ref<GameManager> manager_;
};

TEST_F(GameManagerTest, KnowsTheWayBack) {
  for (const char* room : {"RoomB", "RoomB", "RoomC"}) {
    manager_->ChangeScene(room);
    Settle();
  }
  EXPECT_TRUE(manager_->BackScene());
  Settle();
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomB");
  manager_->ChangeScene("RoomC");  // is never seen, so that no way leads back to it
  manager_->ChangeScene("RoomA");
  Settle();
  EXPECT_TRUE(manager_->BackScene());
  Settle();
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomB");
  EXPECT_TRUE(manager_->BackScene());
  Settle();
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomA");
  EXPECT_FALSE(manager_->BackScene());

  for (const char* room : {"RoomB", "RoomC"}) {
    manager_->ChangeScene(room);
    Settle();
  }
  manager_->ChangeScene("FarRoom");  // is never seen
  EXPECT_TRUE(manager_->BackFrom("RoomB"));
  Settle();
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomA") << "from where he came to it";
}

TEST_F(GameManagerTest, TellsWhyAChangeFailsAndLeadsBack) {
  Tap("RoomD");
  Settle();
  const auto question = World::Find<CommonPopup>();
  ASSERT_TRUE(question);
  question->OnBackKey();
  Settle();
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomA");
  EXPECT_FALSE(World::Find<CommonPopup>());
  Tap("RoomB");
  Settle();
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomB");
}

// The first three failures are tried again without a question.
TEST_F(GameManagerTest, LetsThePlayerGiveUpADownload) {
  using enum ResourceServer::Fault;
  for (const auto& [fault, count, isGivenUp] : {std::tuple(Silence, 1, true), {Cut, 1000, true}, {Cut, 4, false}}) {
    server_.Break("scenes/farroom", fault, count);
    manager_->ChangeScene("FarRoom");
    ASSERT_TRUE(StepUntil([] { return World::Find<CommonPopup>(); }));
    const auto question = World::Find<CommonPopup>();
    for (int i = 0; i < 30; ++i) Step();
    question->Object()->GetBelow(isGivenUp ? "No" : "Yes")->Get<Button>()->Clicked();
    Settle();
    EXPECT_EQ(manager_->CurrentSceneName(), isGivenUp ? "RoomA" : "FarRoom");
    EXPECT_FALSE(World::Find<CommonPopup>());
    EXPECT_FALSE(VX::VX_UI_ModalManager::Instance()->IsActiveModal());
  }
}

TEST_F(GameManagerTest, KeepsNoUnusedRoomsWhenMemoryIsShort) {
  for (const char* room : {"RoomB", "RoomC"}) {
    manager_->ChangeScene(room);
    Settle();
  }
  const auto files = VX::VX_AssetBundleManager::Instance();
  const int64_t before = files->GetTotalFileSize();
  Program::MemoryIsShort();
  StepFrames(10);
  EXPECT_LT(files->GetTotalFileSize(), before);
  EXPECT_EQ(manager_->CurrentSceneName(), "RoomC");
}

// The five lines need 0.42 s. Nothing is added to that but the frame in which the finger is lifted.
TEST_F(GameManagerTest, ChangesAsFastAsTheLines) {
  manager_->ChangeScene("RoomB");
  Settle();
  const double since = Now.time;
  manager_->ChangeScene("RoomA");
  while (VX::VX_UI_ModalManager::Instance()->IsActiveModal() || manager_->IsChanging()) Step();
  EXPECT_LE(Now.time - since, 0.42 + Now.delta);
}

// Taps and back keys at random, as fast as they can come. CHANGES=10000 tries it for as long as it should hold.
TEST_F(GameManagerTest, LeadsOnHoweverFastThePlayerIs) {
  const char* const wanted = std::getenv("CHANGES");
  const int changes = wanted ? std::atoi(wanted) : 200;
  std::mt19937 random(3);
  const auto below = [&](int end) { return int(random() % unsigned(end)); };
  int before = 0;
  for (int round = 0, count = 0; count < changes; ++round) {
    Ref<VX::SceneBase> scene = manager_->currentScene;
    for (int i = 0; i < 300; ++i) {
      const vec2 place(below(1280) - 640, below(720) - 360);
      if (below(8) == 0) Input::Put({.kind = InputEvent::Back});
      Finger(InputEvent::Down, place);
      Step();
      Finger(InputEvent::Up, place);
      Step();
      count += scene != manager_->currentScene;
      scene = manager_->currentScene;
    }
    Settle();
    for (int i = 0; i < 50 && World::Find<CommonPopup>(); ++i) {
      manager_->BackKeyProcess();
      Settle();
    }
    ASSERT_FALSE(World::Find<CommonPopup>());
    ASSERT_EQ(asked, ended);
    ASSERT_FALSE(VX::VX_UI_ModalManager::Instance()->IsActiveModal());
    const std::string next = manager_->CurrentSceneName() == "RoomB" ? "RoomC" : "RoomB";
    Tap(next.c_str());
    Settle();
    ASSERT_EQ(manager_->CurrentSceneName(), next) << "in round " << round;
    if (round == 2) before = LivingThings();
    if (round > 2) {
      ASSERT_LE(LivingThings(), before + 200);
    }
  }
}
}  // namespace
}  // namespace Live
