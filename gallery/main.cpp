#include "engine/program.h"
#include "game/data/player/setting_utility.h"

int main(int argc, char** argv) {
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .firstScene = "menu",
       .options = {{"from", "SECONDS", "the song of the stage begins here"},
                   {"language", "ja|tw", "the language of this run"},
                   {"quality", "0|1|2|3", "how much the picture shows; 0 is for slow machines"}},
       .begin = Live::SettingUtility::ApplySoundVolumeAll});
}
