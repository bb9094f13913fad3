#include "engine/program.h"
#include "gallery/stage_song.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/devtools/developer_tools.h"
#include "game/framework/command_line.h"

int main(int argc, char** argv) {
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .usage = "./run --gallery [OPTION]...\nfor example: ./run --gallery --scene stage --from 41.5",
       .firstScene = "menu",
       .borderColor = {0.071f, 0.204f, 0.247f, 1},
       .options =
           Live::DeveloperTools::With(Live::commandLine.With({{.name = "from",
                                                               .value = "SECONDS",
                                                               .text = "the song of --scene stage starts here",
                                                               .into = &Gallery::startOfSong,
                                                               .needs = "scene"},
                                                              {.name = "dance",
                                                               .value = "NUMBER",
                                                               .text = "of the song of --scene stage",
                                                               .into = &Gallery::danceOnStage,
                                                               .needs = "scene"},
                                                              {.name = "scene", .into = &Live::commandLine.scene}})),
       .begin = [] {
         Live::SettingUtility::ApplySoundVolumeAll();
         Live::DeveloperTools::Begin();
       }});
}
