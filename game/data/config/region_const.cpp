#include "game/data/config/region_const.h"

#include "engine/program.h"
#include "game/data/config/local_data_manager.h"

namespace Live {
GameConst::Language RegionConst::DefaultLanguage() {
  return engine::Program::Option("language") == "ja" ? GameConst::Language::Japanese : GameConst::Language::Taiwan;
}
GameConst::Language RegionConst::Language() { return LocalDataManager::Settings().language; }
}  // namespace Live
