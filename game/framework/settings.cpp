#include "game/framework/settings.h"

#include <cstdlib>

#include "engine/assets.h"
#include "engine/log.h"

namespace VX {
const Settings& Settings::Get() {
  static Settings settings = [] {
    Settings read;
    const auto file = BuiltIn<TextFile>("settings");
    if (!file || !FromJson(file->text, read, "settings.json")) LogError("there are no settings");
    return read;
  }();
  static std::string address;
  const char* const server = std::getenv("GOSEN_SERVER");  // benchmarks start one server after another
  if (server && address != server) settings.server = address = server;
  if (!settings.server.ends_with('/')) settings.server += '/';
  return settings;
}
}  // namespace VX
