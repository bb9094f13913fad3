/*
 * Asks the saved settings at each call, so a new choice counts at once.
 */
#include "game/data/settings/region_const.h"

#include "game/data/settings/local_data_manager.h"

namespace Live {
GameConst::Language RegionConst::Language() { return LocalDataManager::Settings().language; }
}  // namespace Live
