// Actions that read the rules whose values the server can change.
#include "engine/machine.h"
#include "game/data/master/queries/common.h"

namespace Live {
// The number is 0 when the text does not contain one.
ACTION(LIVE_CommonDataActions_Get, const std::string& common_key, std::string& value1ToString, int& value1ToInt) {
  if (common_key.empty()) return;
  const MasterCommon* common = MasterCommonUtility::FetchMasterCommon(common_key);
  if (!common) return;
  value1ToString = common->CommonValue;
  value1ToInt = std::atoi(common->CommonValue.c_str());
}
}  // namespace Live
