// The settings as they are on the settings screen, until they are saved.
#pragma once

#include <optional>

#include "engine/object.h"
#include "game/data/settings/setting_data.h"

namespace Live {
class SettingDataHolder : public Component {
 public:
  std::optional<SettingData> LocalSettingData;  // none: nobody has loaded them
};
}  // namespace Live
