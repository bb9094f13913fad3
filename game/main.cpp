#include <algorithm>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/program.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/project_initializer.h"
#include "game/app/startup/title/logo_scene.h"
#include "game/app/startup/wake_up_manager.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/services/live_web_view.h"
#include "game/devtools/developer_tools.h"
#include "game/framework/utility/string_utility.h"
#include "game/ui/popup/popup_manager.h"

using namespace Live;

// Two programs with one save would overwrite each other's files. The second one only says so.
static bool isSecond = false;

static void Begin() {
  isSecond = !Device::ClaimSavedFiles();
  if (isSecond && engine::Program::Option("headless")) {
    LogError("the game is already open; with another folder in GOSEN_SAVED this one has a save of its own");
    engine::Program::End(1);
  }
  if (isSecond) return;
  ProjectInitializer::Initialize();
  WebMessageEventManager::ChangeScene = [](const std::string& scene) { GameManager::Instance()->ChangeScene(scene); };
  DeveloperTools::Begin();
}

// The game begins with these. Any other scene that is opened by itself gets a player who is logged in.
static bool IsBeforeLogin(std::string_view scene) {
  return scene == "CorpolateLogoScene" || scene == "TitleScene" || scene == "PreTitleScene" || scene == "EmptyScene";
}

static bool IsBuiltIn(const std::string& scene) {
  return Files::Exists(Files::BuiltIn(HXBase::Utility::StringUtility::ToLower(scene) + ".bundle"));
}
static void Refuse(const std::string& scene) {
  std::string names;
  for (const std::string& name : engine::Program::Scenes()) names += (names.empty() ? "" : ", ") + name;
  LogError("there is no scene \"{0}\"; there are {1}, and those that the server has", scene, names);
  engine::Program::End(1);
}

// True when the player sees it.
static bool Open(const std::string& name) {
  using engine::Program::Option;
  static bool isBegun = false, isReady = false, isFetched = false;
  static Ref<Scene> scene;
  if (isSecond && !scene) scene = Scene::Load("screens/already_open");
  if (isSecond) return scene->IsLoaded();
  if (!std::exchange(isBegun, true)) {
    if (IsBeforeLogin(name)) isReady = true;
    else WakeUpManager::Instance()->LogIn([] { isReady = true; });
  }
  // Without a window nobody can answer the question about a lost connection.
  if (!isReady && Option("headless") && !Option("touches") && VX::VX_UI_PopupManager::IsAnyShown()) {
    LogError("the player could not be logged in; is the game server running?");
    engine::Program::End(1);
  }
  if (!isReady) return GameManager::Exist() && GameManager::Instance()->currentScene;  // a failure leads to the title
  if (scene) return scene->IsLoaded();
  if (isFetched) return bool(GameManager::Instance()->currentScene);
  SettingUtility::ApplySettingAll(false);
  if (IsBuiltIn(name)) {
    const bool isWhole = !engine::Program::Option("scene") && name == "TitleScene";
    scene = Scene::Load(isWhole && CorpolateLogoScene::IsDue() ? "CorpolateLogoScene" : name);
    if (name != "Master") GameManager::Instance()->CallSceneOnActive();
  } else if (GameManager::Instance()->IsThere(name)) {
    isFetched = true;  // like by a button of the game
    GameManager::Instance()->ChangeScene(name);
  } else {
    Refuse(name);
  }
  return false;
}

static std::vector<std::string> Songs() {
  std::vector<std::string> songs;
  for (const std::string& path : engine::Files::List(engine::Files::BuiltIn("charts"), ".bundle")) {
    const size_t begin = path.rfind('/') + 1;
    songs.push_back(path.substr(begin, path.rfind('.') - begin));
  }
  return songs;
}

int main(int argc, char** argv) {
  const bool isLive = std::any_of(argv, argv + argc, [](std::string_view word) { return word == "--live"; });
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .usage = "./run [OPTION]...\nfor example: ./run --live lemon_line_hard",
       .firstScene = isLive ? "Master" : "TitleScene",
       .borderColor = {0.071f, 0.204f, 0.247f, 1},
       .options = DeveloperTools::With(
           {{"scene", "NAME", "starts with this scene, which may be a download"},
            {.name = "live",
             .value = "SONG",
             .text = "plays a song, like lemon_line_hard, a music video, like 20190001, or your own chart, FILE.json",
             .excludes = "scene",
             .allowed = Songs},
            {"story", "KIND/NUMBER", "what the scene AdventureScene shows, like mainstory/4"},
            {"moment", "SECONDS", "what timelines move stands still at this moment of their takes"},
            {"language", "ja|tw", "the language of the game, only for this time"},
            {"quality", "0|1|2|3", "the quality of the picture; 0 is for slow machines"}}),
       .begin = Begin,
       .open = Open});
}
