#include "game/devtools/developer_tools.h"

#include <algorithm>

#include "engine/developer.h"
#include "game/devtools/debug_overlay.h"
#include "game/devtools/log_keeper.h"
#include "game/devtools/main_way.h"
#include "game/framework/command_line.h"

namespace Live {
void DeveloperTools::Begin() {
  static struct Owner : Thing{}& owner = *new Owner;
  LogKeeper::Begin();
  DeveloperKeyPressed.Add(&owner, DebugOverlay::Switch);
  if (commandLine.hasTools) DebugOverlay::Open();
  if (commandLine.isAutoplay && commandLine.song.empty() && commandLine.scene.empty()) MainWay::Begin();
}
DeveloperTools::Options DeveloperTools::With(Options options) {
  if (std::ranges::count(options, "live", &engine::Program::OptionHelp::name))  // not in the gallery
    options.push_back({"autoplay", "",
                       "songs play themselves; without --live and --scene the player goes the main way by himself",
                       &commandLine.isAutoplay});
  options.push_back(
      {"tools", "", "shows what the game costs, and a menu for developers, like F12", &commandLine.hasTools});
  return options;
}
}  // namespace Live
