// What differs from one place to another where the game runs: addresses, and the secrets that it shares with its
// servers. They stand in content/settings.json and are never logged.
#pragma once

#include <string>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace VX {
struct Settings {
  std::string server;           // the root of all addresses; GOSEN_SERVER in the environment stands above it
  std::string archivePassword;  // of the texts on the resource server

  static const Settings& Get();
  FIELDS(Settings, server, archivePassword)
};
}  // namespace VX
