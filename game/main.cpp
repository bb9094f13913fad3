#include <algorithm>

#include "engine/program.h"
#include "game/data/player/setting_utility.h"

int main(int argc, char** argv) {
  const bool isLive = std::any_of(argv, argv + argc, [](std::string_view word) { return word == "--live"; });
  return engine::Program::Run(
      argc, argv,
      {.title = "ゴセンパレード",
       .firstScene = isLive ? "live/live" : "gallery/menu",
       .options = {{"live", "NAME", "plays a song: lemon_line_hard, or a chart of one's own, FILE.json"},
                   {"autoplay", "", "the live plays itself"},
                   {"from", "SECONDS", "the gallery's song begins here"},
                   {"hands", "", "the gallery's notes are missed unless somebody hits them"},
                   {"language", "ja|tw", "what the game speaks this time"},
                   {"quality", "0|1|2|3", "how much the picture shows; 0 is for slow machines"}},
       .begin = Live::SettingUtility::ApplySoundVolumeAll});
}
