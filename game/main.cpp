#include <algorithm>

#include "engine/files.h"
#include "engine/program.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/services/crash_report_manager.h"
#include "game/data/services/live_web_view.h"

static void Begin() {
  using namespace Live;
  CrashReportManager::Instance();
  GameSystem::ReportFailures();
  const bool isSingleLive = engine::Program::Option("live") || engine::Program::Option("scene") == "Master";
  if (!isSingleLive) GameManager::Instance()->CallSceneOnActive();
  SettingUtility::ApplySettingAll(false);
  WebMessageEventManager::ChangeScene = [](const std::string& scene) { GameManager::Instance()->ChangeScene(scene); };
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
       .usage = "./run [OPTION]...\nfor example: ./run --live lemon_line_hard --autoplay",
       .firstScene = isLive ? "Master" : "HomeScene",
       .borderColor = {0.071f, 0.204f, 0.247f, 1},
       .options =
           {{.name = "live",
             .value = "SONG",
             .text = "plays a song, like lemon_line_hard, a music video, like 20190001, or your own chart, FILE.json",
             .excludes = "scene",
             .allowed = Songs},
            {.name = "autoplay", .text = "the live plays itself", .needs = "live"},
            {"language", "ja|tw", "the language of the game, only for this time"},
            {"quality", "0|1|2|3", "the quality of the picture; 0 is for slow machines"}},
       .begin = Begin});
}
