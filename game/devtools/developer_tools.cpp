#include "game/devtools/developer_tools.h"

#include "engine/developer.h"
#include "game/devtools/debug_overlay.h"
#include "game/devtools/log_keeper.h"
#include "game/devtools/main_way.h"

namespace Live {
void DeveloperTools::Begin() {
  using Program::Option;
  static struct Owner : Thing{}& owner = *new Owner;
  LogKeeper::Begin();
  DeveloperKeyPressed.Add(&owner, DebugOverlay::Switch);
  if (Option("tools")) DebugOverlay::Open();
  if (Option("autoplay") && !Option("live") && !Option("scene")) MainWay::Begin();
}
DeveloperTools::Options DeveloperTools::With(Options options, Options forDevelopers) {
  options.insert(options.end(), forDevelopers.begin(), forDevelopers.end());
  options.push_back({"tools", "", "shows what the game costs, and a menu for developers, like F12"});
  return options;
}
}  // namespace Live
