#include "game/framework/settings.h"

#include <cstdlib>

#include "engine/assets.h"
#include "engine/log.h"

namespace VX {
const Settings& Settings::Get() {
  static const Settings settings = [] {
    Settings read;
    const auto file = BuiltIn<TextFile>("settings");
    if (!file || !FromJson(file->text, read, "settings.json")) LogError("there are no settings");
    if (const char* server = std::getenv("GOSEN_SERVER")) read.server = server;
    if (!read.server.ends_with('/')) read.server += '/';
    return read;
  }();
  return settings;
}
}  // namespace VX
