// Rules whose values the server can change.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// One setting. MasterCommonUtility knows their names and forms.
struct MasterCommon {
  static constexpr std::string_view tableName = "master_common";
  std::string CommonKey;
  std::string CommonValue;
  FIELDS(MasterCommon, CommonKey, CommonValue)
};
}  // namespace Live
