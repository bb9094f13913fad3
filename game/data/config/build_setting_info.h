// What the makers of this build say about it. The file is written anew for each release.
#pragma once

#include <string>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
struct BuildSettingInfo {
  static constexpr const char* DefaultPath = "builtin/build_setting_info";
  struct BuildInformation {
    std::string Branch, BuildDate, BuildTitle;
    std::string Xcode, AndroidSDK, AndroidNDK;  // the tools of builds for phones
    FIELDS(BuildInformation, Branch, BuildDate, BuildTitle, Xcode, AndroidSDK, AndroidNDK)
  };
  static const BuildInformation& GetBuildInformation();
};
}  // namespace Live
