// Holds the unsaved settings of the settings screen.
#pragma once

#include <optional>

#include "engine/object.h"
#include "game/data/settings/setting_data.h"

namespace Live {
class SettingDataHolder : public Component {
 public:
  std::optional<SettingData> LocalSettingData;  // empty until they are loaded
};
}  // namespace Live
