#include <algorithm>

#include "engine/program.h"
#include "game/app/flow/game_system.h"
#include "game/data/player/setting_utility.h"
#include "game/data/services/crash_report_manager.h"
#include "game/data/settings/screen_utility.h"

static void Begin() {
  using namespace Live;
  CrashReportManager::Instance();
  GameSystem::ReportFailures();
  SettingUtility::ApplySoundVolumeAll();
  Utility::ScreenUtility::SetOrientation(SettingUtility::SaveData().screenOrientation);
}

int main(int argc, char** argv) {
  const bool isLive = std::any_of(argv, argv + argc, [](std::string_view word) { return word == "--live"; });
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .firstScene = isLive ? "Master" : "screens/home",
       .options = {{"live", "NAME",
                    "plays a song: lemon_line_hard, 20190001 (a music video), or a chart of one's own, FILE.json"},
                   {"autoplay", "", "the live plays itself"},
                   {"language", "ja|tw", "the language of this run"},
                   {"quality", "0|1|2|3", "how much the picture shows; 0 is for slow machines"}},
       .begin = Begin});
}
