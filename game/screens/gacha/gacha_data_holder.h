// The last draw, which the screens of the gachas show one after the other.
#pragma once

#include "game/api/records/data/schedules.h"
#include "game/api/records/shop/gacha.h"
#include "game/data/settings/out_game_setting_data.h"
#include "game/screens/data_holder.h"

namespace Live {
class GachaPrepareProcess;

class GachaDataHolder final : public DataHolder<GachaDataHolder, SceneMenuType::Gacha> {
 public:
  std::optional<Api::SimpleResponseGachaLot> latestGachaResultData;
  std::optional<Api::GachaSchedule> lastGachaScheduleData;
  std::shared_ptr<GachaPrepareProcess> lastGachaPrepareProcessLogic;  // that led to the draw, for drawing again
  std::optional<Live::TempGachaSettingData> TempGachaSettingData;     // while the player changes the options
};
}  // namespace Live
