// The price of a scout's button, and how much the player has of its currency.
#pragma once

#include <memory>
#include <optional>

#include "game/api/records/data/kinds.h"
#include "game/api/records/data/schedules.h"
#include "game/framework/words.h"

namespace Live {
enum class GachaButtonType { Once = 1, Multiple, OnceDiscount, TicketOnce, TicketMultiple };
NAMES(GachaButtonType, Once, Multiple, OnceDiscount, TicketOnce, TicketMultiple)
NAMES(GachaLotType, Normal, Discount, TicketOne, TicketTen)

// It outlives the screen, for the button that draws again.
class GachaPrepareProcess {
 public:
  explicit GachaPrepareProcess(GachaType type) : type_(type) {}

  struct LotData {
    Api::GachaSchedule gachaData;
    GachaButtonType buttonType;
  };
  std::optional<LotData> LastLotData;  // also of a draw that was refused

  // These throw an exception for a button that gachas of this type don't have.
  GachaLotType GetLotType(const Api::GachaSchedule& gacha, GachaButtonType button) const;
  int GetLotCount(const Api::GachaSchedule& gacha, GachaButtonType button) const;  // cards; 0: the player cannot draw
  int GetNeedLotCost(const Api::GachaSchedule& gacha, GachaButtonType button) const;

  int GetHaveCost(const Api::GachaSchedule& gacha, GachaLotType lotType) const;
  int GetNeedLotCost(GachaLotType lotType, int lotCount) const;

  // The button for one card or for several that this player sees: he uses up his tickets first.
  GachaButtonType ButtonFor(const Api::GachaSchedule& gacha, bool isMultiple) const;

 private:
  GachaType type_;
};

namespace GachaUtility {
std::shared_ptr<GachaPrepareProcess> GetPrepareProcessLogic(GachaType type);  // null for NONE
GachaCostType GetCostTypeByLotType(GachaType type, GachaLotType lotType);
int GetLotCostConstant(GachaCostType type);  // of one card; 0: the tables lack it, and nobody can draw
}  // namespace GachaUtility
}  // namespace Live
