/*
 * Reads the built-in description of the build on the first call and returns the same object from
 * then on. Without the file, the error is logged once and the fields stay empty.
 */
#include "game/data/config/build_setting_info.h"

#include "engine/assets.h"
#include "engine/log.h"

namespace Live {
const BuildSettingInfo::BuildInformation& BuildSettingInfo::GetBuildInformation() {
  static const BuildInformation info = [] {
    BuildInformation read;
    const auto file = BuiltIn<TextFile>(DefaultPath);
    if (!file || !FromJson(file->text, read, DefaultPath)) LogError("nothing tells about this build");
    return read;
  }();
  return info;
}
}  // namespace Live
