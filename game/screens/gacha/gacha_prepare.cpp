#include "game/screens/gacha/gacha_prepare.h"

#include <algorithm>

#include "game/data/master/queries/common.h"
#include "game/data/player/events/gacha_data.h"
#include "game/data/player/player_data_utility.h"

namespace Live {
using Api::GachaSchedule;

static constexpr int kMost = 10;  // cards of a draw
static int UnitOf(GachaLotType lotType) { return lotType == GachaLotType::TicketTen ? kMost : 1; }

std::shared_ptr<GachaPrepareProcess> GachaUtility::GetPrepareProcessLogic(GachaType type) {
  return type == GachaType::NONE ? nullptr : std::make_shared<GachaPrepareProcess>(type);
}
GachaCostType GachaUtility::GetCostTypeByLotType(GachaType type, GachaLotType lotType) {
  if (type == GachaType::Friend) return GachaCostType::Friend;
  if (type == GachaType::Ticket) return GachaCostType::Ticket;
  if (type == GachaType::NONE) return GachaCostType::NONE;
  if (lotType == GachaLotType::Normal) return GachaCostType::Coin;
  return lotType == GachaLotType::Discount ? GachaCostType::Discount : GachaCostType::Ticket;
}
int GachaUtility::GetLotCostConstant(GachaCostType type) {
  using enum MasterCommonKeyType;
  switch (type) {
    case GachaCostType::Coin: return MasterCommonUtility::GetNumber(gacha_rare_cost);
    case GachaCostType::Friend: return MasterCommonUtility::GetNumber(gacha_friend_cost);
    case GachaCostType::Discount: return MasterCommonUtility::GetNumber(gacha_rare_daily1count_cost);
    case GachaCostType::Ticket: return 1;
    default: return 0;
  }
}

GachaLotType GachaPrepareProcess::GetLotType(const GachaSchedule& gacha, GachaButtonType button) const {
  using enum GachaButtonType;
  if (type_ == GachaType::Friend) return GachaLotType::Normal;
  if (button == TicketOnce) return GachaLotType::TicketOne;
  if (button == TicketMultiple)
    return GetHaveCost(gacha, GachaLotType::TicketTen) ? GachaLotType::TicketTen : GachaLotType::TicketOne;
  if (type_ == GachaType::Ticket) Fail(Format("gacha {0} has no button {1}", gacha.GachaId, NameOf(button)));
  return button == OnceDiscount ? GachaLotType::Discount : GachaLotType::Normal;
}

int GachaPrepareProcess::GetHaveCost(const GachaSchedule& gacha, GachaLotType lotType) const {
  const PlayerData& player = Player();
  switch (GachaUtility::GetCostTypeByLotType(type_, lotType)) {
    case GachaCostType::Coin: return player.PlayerCoinInfo.TotalCoin;
    case GachaCostType::Discount: return player.PlayerCoinInfo.PaidCoin;
    case GachaCostType::Friend: return player.PlayerInfo.FriendPoint;
    case GachaCostType::Ticket: return GachaUtility::GetGachaTicketNum(type_, gacha.GachaId, UnitOf(lotType));
    default: return 0;
  }
}
int GachaPrepareProcess::GetNeedLotCost(GachaLotType lotType, int lotCount) const {
  return GachaUtility::GetLotCostConstant(GachaUtility::GetCostTypeByLotType(type_, lotType)) * lotCount /
         UnitOf(lotType);
}
int GachaPrepareProcess::GetNeedLotCost(const GachaSchedule& gacha, GachaButtonType button) const {
  return GetNeedLotCost(GetLotType(gacha, button), GetLotCount(gacha, button));
}

int GachaPrepareProcess::GetLotCount(const GachaSchedule& gacha, GachaButtonType button) const {
  using enum GachaButtonType;
  const GachaLotType lotType = GetLotType(gacha, button);
  const int one = GetNeedLotCost(lotType, UnitOf(lotType)), possible = one ? GetHaveCost(gacha, lotType) / one : 0;
  if (!one) return 0;
  if (type_ == GachaType::Friend && button == Multiple) {  // as many as the points and the room for cards allow
    const int count = std::min({possible, PlayerDataUtility::GetPlayerCardBoxSpace(), kMost});
    return count > 1 ? count : 0;
  }
  switch (button) {
    case Once: return 1;
    case Multiple: return kMost;
    case OnceDiscount: return type_ != GachaType::Friend && GachaUtility::IsLotOnceDiscountMode(gacha);
    case TicketOnce: return possible >= 1;
    case TicketMultiple: return possible * UnitOf(lotType) >= kMost ? kMost : 0;
  }
  return 0;
}

GachaButtonType GachaPrepareProcess::ButtonFor(const GachaSchedule& gacha, bool isMultiple) const {
  const auto ticket = isMultiple ? GachaButtonType::TicketMultiple : GachaButtonType::TicketOnce;
  if (type_ == GachaType::Ticket || (type_ != GachaType::Friend && GetLotCount(gacha, ticket))) return ticket;
  return isMultiple ? GachaButtonType::Multiple : GachaButtonType::Once;
}
}  // namespace Live
