// Messages and languages.
#include "engine/machine.h"
#include "engine/text.h"
#include "game/data/settings/region_const.h"
#include "game/data/texts/message_manager.h"

namespace Live {
ACTION(LIVE_MessageManager_InitializeStreamingAssets) { MessageManager::Instance()->InitializeStreamingAssets(); }

ACTION(LIVE_Const_GetRegionType, GameConst::RegionType& value) { value = RegionConst::DefaultRegionType; }
// The language comes from a call, so it is asked for each time the action runs, while the region
// above is read from a plain value.
ACTION(LIVE_Const_GetLanguage, GameConst::Language& value) { value = RegionConst::Language(); }
}  // namespace Live
