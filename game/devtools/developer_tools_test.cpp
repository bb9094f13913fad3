#include <gtest/gtest.h>

#include "engine/log.h"
#include "engine/platform/input.h"
#include "game/devtools/debug_display_text.h"
#include "game/devtools/debug_overlay.h"
#include "game/devtools/developer_tools.h"
#include "game/devtools/log_keeper.h"
#include "game/devtools/memory_profiler.h"
#include "game/devtools/server_select.h"
#include "game/live/in_game_core.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/actions.h"
#include "testing/canvas.h"

namespace Live {
struct Tools : CanvasFixture {
  static void PressKey() {
    Input::Put({.kind = InputEvent::Tools});
    World::Step();
  }
  static std::string TextsBelow(const Ref<GameObject>& object) {
    std::string all;
    for (const Ref<Text>& text : object->GetAllBelow<Text>()) all += text->text + "\n";
    return all;
  }
};

TEST_F(Tools, OpenWithTheirKey) {
  DeveloperTools::Begin();
  PressKey();
  const Ref<DebugOverlay> overlay = World::Find<DebugOverlay>();
  ASSERT_TRUE(overlay);
  StepSeconds(0.5);
  EXPECT_NE(TextsBelow(overlay->Object()).find("FPS:"), std::string::npos);

  LogKeeper::Clear();
  const int warnings = LogKeeper::Warnings();
  LogWarning("a <b> warning");
  EXPECT_EQ(LogKeeper::Warnings(), warnings + 1);
  debugMenus.push_back({"Trials", "Doors", [] { return std::vector<DebugRow>{{"no door is open"}}; }});
  overlay->SwitchMenu();
  StepFrames(2);
  const Ref<DebugMenuWindow> window = World::Find<DebugMenuWindow>();
  for (const DebugMenu& menu : debugMenus) {
    window->Select(menu);
    StepSeconds(0.6);
    const std::string texts = TextsBelow(window->Object());
    EXPECT_EQ(texts.find("このシーンでは無効です") != std::string::npos, !menu.isEnabled()) << menu.name;
    if (menu.name == "Log") EXPECT_NE(texts.find("a (b> warning"), std::string::npos);
    if (menu.name == "Doors") EXPECT_NE(texts.find("no door is open"), std::string::npos);
  }
  PressKey();
  EXPECT_FALSE(overlay);
  EXPECT_FALSE(window);
  debugMenus.pop_back();

  DebugOnErrorCallBack::Switch();
  StepFrames(2);
  LogError("a test of the log that opens itself");
  StepSeconds(0.6);
  ASSERT_TRUE(World::Find<DebugMenuWindow>());
  EXPECT_NE(TextsBelow(World::Find<DebugMenuWindow>()->Object()).find("opens itself"), std::string::npos);
  DebugOnErrorCallBack::Switch();
  PressKey();
  LogKeeper::End();
}

TEST_F(Tools, TellWhatEachSkillAddsToTheScore) {
  const Ref<InGame::InGameCore> core = InGame::InGameCore::Instance();
  const auto menu = std::ranges::find(debugMenus, "Live", &DebugMenu::name);
  const auto tells = [=](const std::string& line) {
    return std::ranges::count(menu->rows(), line, &DebugRow::text) == 1;
  };
  InGame::MusicGameParameter game{.complex = std::make_shared<Complex>()};
  game.unit.cards = {{{0, 1000}}};  // one note without other bonus: 1000 points
  core->musicGame.OnGameStart(game);
  EXPECT_TRUE(tells("スキル1 : 0.00"));
  const InGame::UnitSkill first{.category = SkillCategory::ScoreUp, .cardId = 7, .value = 0.5f},
      other{.category = SkillCategory::Heal, .cardId = 8, .value = 1},
      second{.category = SkillCategory::ScoreUp, .cardId = 9, .value = 0.25f};
  for (const InGame::UnitSkill* skill : {&first, &other, &second}) core->musicGame.skillManager.Started(*skill);
  EXPECT_TRUE(tells("スキル1 : 500.00"));
  EXPECT_TRUE(tells("スキル2 : 250.00"));
  core->musicGame.skillManager.Ended(first);
  EXPECT_TRUE(tells("スキル1 : 0.00"));
  EXPECT_TRUE(tells("スキル2 : 250.00"));
  InGame::InGameCore::RemoveInstance();
  StepFrames(2);
}

TEST_F(Tools, CountASharedPictureOnce) {
  const Own<Texture> picture = Texture::Make(8, 8, Pixels::Rgba8, {});
  const Ref<GameObject> first = GameObject::Make("First"), second = GameObject::Make("Second");
  EXPECT_EQ(MemoryProfiler::GetMemorySize({first, second}), 0u);
  first->Add<Image>()->texture = picture;
  GameObject::Make("Child", second)->Add<Image>()->texture = picture;
  second->SetActive(false);
  EXPECT_EQ(MemoryProfiler::GetMemorySize({first, second}), picture->Size());
  const auto users = [&](bool withHidden) {
    for (const auto& one : MemoryProfiler::CheckTexture2d(withHidden))
      if (one.texture.Get() == &*picture) return one.users;
    return -1;
  };
  EXPECT_EQ(users(false), 1);
  EXPECT_EQ(users(true), 2);
  first->SetActive(false);
  EXPECT_EQ(users(false), 0) << "it is loaded all the same";
  first->DestroyNow();
  second->DestroyNow();
}

TEST_F(Tools, WriteColoredLines) {
  const Ref<DebugDisplayText> log = GameObject::Make("Log")->Add<DebugDisplayText>();
  log->AddLog("the door opens", DebugDisplayText::Green);
  log->AddLog("it closes");
  EXPECT_EQ(log->Lines(), "<color=#7fff7f>the door opens</color><br><color=#ffffff>it closes</color><br>");
  log->ClearLog();
  EXPECT_EQ(log->Lines() + log->Object()->GetBelow<Text>()->text, "");
  log->Object()->DestroyNow();
}

TEST_F(Tools, SendEventsToMachines) {
  const Ref<Machine> machine = RunMachine(R"({"states": [{"name": "Wait"}, {"name": "Open", "finished": "Wide"},
    {"name": "Wide"}], "anywhere": [{"event": "Sesame", "to": "Open"}]})");
  const auto menu = std::ranges::find(debugMenus, "Machines", &DebugMenu::name);
  const auto press = [&](const std::string& line) {
    const auto rows = menu->rows();
    const auto row = std::ranges::find(rows, line, &DebugRow::text);
    ASSERT_NE(row, rows.end()) << line;
    row->pressed();
  };
  press("Send Sesame");
  const auto rows = menu->rows();
  EXPECT_EQ(std::ranges::count(rows, "Send Sesame, and await Open", &DebugRow::text), 0) << "nobody would see it";
  press("Send Sesame, and await Wide");
  StepFrames(2);
  EXPECT_EQ(menu->rows()[0].text, "Sesame has ended with Wide");
  machine->Object()->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  StepFrames(2);
}

TEST_F(Tools, OpenEveryDialog) {
  const auto menu = std::ranges::find(debugMenus, "Dialogs", &DebugMenu::name);
  for (const DebugRow& row : menu->rows()) {
    SCOPED_TRACE(row.text);
    row.pressed();
    StepSeconds(1);
    const auto popup = VX::VX_UI_PopupManager::FindForegroundPopup();
    ASSERT_TRUE(popup);
    EXPECT_TRUE(popup->IsPopupActive());
    popup->Close();
    StepSeconds(1);
  }
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  StepFrames(2);
}

TEST(ServerSelect, KeepsAFolderForEachServer) {
  using namespace ServerSelect;
  const std::vector<Server> wanted{{"local", "http://127.0.0.1:8040/"}, {"trial", "https://trial.example/?a=b"}};
  EXPECT_EQ(Read("local=http://127.0.0.1:8040/  trial=https://trial.example/?a=b"), wanted);
  EXPECT_TRUE(Read("../up=http://127.0.0.1/ nameless =http://127.0.0.1/").empty());
  EXPECT_EQ(FolderFor("trial", "/saved/"), "/saved/servers/trial/");
  EXPECT_EQ(FolderFor("local", "/saved/servers/trial/"), "/saved/servers/local/");
}
}  // namespace Live
