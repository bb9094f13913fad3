#include "engine/program.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/devtools/developer_tools.h"

int main(int argc, char** argv) {
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .usage = "./run --gallery [OPTION]...\nfor example: ./run --gallery --scene stage --from 41.5",
       .firstScene = "menu",
       .borderColor = {0.071f, 0.204f, 0.247f, 1},
       .options = Live::DeveloperTools::With(
           {{.name = "from", .value = "SECONDS", .text = "the song of --scene stage starts here", .needs = "scene"},
            {"moment", "SECONDS", "what timelines move stands still at this moment of their takes"},
            {"language", "ja|tw", "the language of the game, only for this time"},
            {"quality", "0|1|2|3", "the quality of the picture; 0 is for slow machines"}}),
       .begin = [] {
         Live::SettingUtility::ApplySoundVolumeAll();
         Live::DeveloperTools::Begin();
       }});
}
