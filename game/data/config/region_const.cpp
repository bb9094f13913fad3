#include "game/data/config/region_const.h"

#include "game/data/config/local_data_manager.h"

namespace Live {
GameConst::Language RegionConst::Language() { return LocalDataManager::Settings().language; }
}  // namespace Live
