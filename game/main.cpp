#include <algorithm>
#include <cstdio>

#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/program.h"
#include "engine/utf8.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/project_initializer.h"
#include "game/app/startup/title/logo_scene.h"
#include "game/app/startup/wake_up_manager.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/services/live_web_view.h"
#include "game/devtools/developer_tools.h"
#include "game/framework/command_line.h"
#include "game/framework/utility/string_utility.h"
#include "game/live/live_run.h"
#include "game/resources/file_manager.h"
#include "game/ui/popup/popup_manager.h"

using namespace Live;

// Logs why the program cannot go on, and ends it. Returns false, which Open returns when there is nothing to see.
static bool Refuse(const std::string& why) {
  LogError("{0}", why);
  engine::Program::End(1);
  return false;
}

// Two programs with one save would overwrite each other's files. The second one only shows a message.
static bool isSecond = false;

static void Begin() {
  isSecond = !Device::ClaimSavedFiles();
  if (isSecond && commandLine.isHeadless)
    Refuse("the game is already open; with another folder in GOSEN_SAVED this one has a save of its own");
  if (isSecond) return;
  const bool isHeadless = commandLine.isHeadless, hasSong = !commandLine.song.empty();
  liveRun = {.song = commandLine.song,
             .isAutomatic = commandLine.isAutoplay,
             .isUnattended = hasSong && isHeadless && !commandLine.seconds,
             .isRepeatable = isHeadless,
             .isReported = isHeadless};
  ProjectInitializer::Initialize();
  WebMessageEventManager::ChangeScene = [](const std::string& scene) { GameManager::Instance()->ChangeScene(scene); };
  DeveloperTools::Begin();
}

// ---- what the command line names

// The scenes and stories of the server are known after the login.
static std::vector<std::string> Scenes() {
  std::vector<std::string> names = engine::Program::Scenes();
  constexpr std::string_view folder = "scenes/";
  for (const LIVE_ServerAssetData& file : ServerFileManager::Instance()->GetAllDataList())
    if (file.key.starts_with(folder)) names.push_back(file.key.substr(folder.size()));
  return names;
}
static std::vector<std::string> Stories() {
  std::vector<std::string> names;
  for (const LIVE_ServerAssetData& file : ServerFileManager::Instance()->GetAllDataList()) {
    char kind[32];
    int number = 0, end = 0;
    std::sscanf(file.key.c_str(), "common/story/%31[a-z]/%*[a-z]_%8d.json%n", kind, &number, &end);
    if (end) names.push_back(Format("{0}/{1}", kind, number));
  }
  return names;
}
static bool RefuseUnknown(const char* what, const std::string& name, const std::vector<std::string>& known) {
  std::string names;
  for (const std::string& one : known) AddToList(names, one);
  return Refuse(Format("there is no {0} \"{1}\"; there are {2}", what, name, names));
}

// ---- the first scene

// The game begins with these. Any other scene that is opened by itself gets a player who is logged in.
static bool IsBeforeLogin(std::string_view scene) {
  return scene == "CorpolateLogoScene" || scene == "TitleScene" || scene == "PreTitleScene" || scene == "EmptyScene";
}
static bool IsBuiltIn(const std::string& scene) {
  return Files::Exists(Files::BuiltIn(HXBase::Utility::StringUtility::ToLower(scene) + ".bundle"));
}
// Finds the scene by its name in any case of letters. The rest of the game needs the exact name. It takes a while,
// because it looks through all files.
static std::string AsWritten(const std::string& scene) {
  for (const std::string& name : engine::Program::Scenes())
    if (std::ranges::equal(name, scene, {}, ToLower, ToLower)) return name;
  return scene;
}
static std::string WordsOfDialog() {
  std::string words;
  for (const auto& popup : World::FindAll<VX::VX_UI_PopupBase>())
    if (popup->IsPopupActive())
      for (const Ref<Text>& text : popup->Object()->GetAllBelow<Text>()) words += text->text + " ";
  return words;
}

// Opens the first scene. It is called in every frame until it returns true, when the player sees something.
static bool Open(const std::string& first) {
  static std::string name;
  static bool isReady = false, isFetched = false;
  static Ref<Scene> scene;
  if (scene) return scene->IsLoaded() && scene->IsVisible();
  if (isSecond) {
    scene = Scene::Load("screens/already_open");
    return false;
  }
  if (name.empty()) {
    name = !commandLine.song.empty() ? "Master" : commandLine.scene.empty() ? first : AsWritten(first);
    if (IsBeforeLogin(name)) isReady = true;
    else WakeUpManager::Instance()->LogIn([] { isReady = true; });
  }
  const bool isSomewhere = GameManager::Exist() && GameManager::Instance()->currentScene;
  // Without a window nobody answers a dialog. Recorded touches begin with the first scene.
  if (commandLine.isHeadless && VX::VX_UI_PopupManager::IsAnyShown())
    return Refuse(Format("{0} does not open: {1}", name, WordsOfDialog()));
  if (!isReady) return isSomewhere;  // a failure leads to the title
  if (isFetched) return isSomewhere;

  if (!commandLine.story.empty())
    if (const auto stories = Stories(); !std::ranges::count(stories, commandLine.story))
      return RefuseUnknown("story", commandLine.story, stories);
  SettingUtility::ApplySettingAll(false);
  if (IsBuiltIn(name)) {
    const bool isWhole = commandLine.scene.empty() && name == "TitleScene";
    scene = Scene::Load(isWhole && CorpolateLogoScene::IsDue() ? "CorpolateLogoScene" : name);
    GameManager::Instance()->CallSceneOnActive();
  } else if (GameManager::Instance()->IsThere(name)) {
    isFetched = true;  // like by a button of the game
    GameManager::Instance()->ChangeScene(name);
  } else {
    return RefuseUnknown("scene", name, Scenes());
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
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .usage = "./run [OPTION]...\nfor example: ./run --live lemon_line_hard",
       .firstScene = "TitleScene",
       .borderColor = {0.071f, 0.204f, 0.247f, 1},
       .options = DeveloperTools::With(commandLine.With(
           {{"scene", "NAME", "starts with this scene, which may be a download", &commandLine.scene},
            {.name = "live",
             .value = "SONG",
             .text = "plays a song, like lemon_line_hard, a music video, like 20190001, or your own chart, FILE.json",
             .into = &commandLine.song,
             .excludes = "scene",
             .allowed = Songs},
            {.name = "story",
             .value = "KIND/NUMBER",
             .text = "what the scene AdventureScene shows, like mainstory/4",
             .into = &commandLine.story,
             .needs = "scene"}})),
       .begin = Begin,
       .open = Open});
}
