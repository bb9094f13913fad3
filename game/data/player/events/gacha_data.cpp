#include "game/data/player/events/gacha_data.h"

#include <algorithm>

#include "game/api/records/data/kinds.h"
#include "game/data/master/queries/player_rules.h"
#include "game/data/player/item_data.h"
#include "game/data/session/player_data.h"
#include "game/data/session/server_clock.h"
#include "game/data/settings/flag_save_category.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/date_time_extension.h"

namespace Live {
using Api::GachaSchedule;

// The player's tickets for this scout and number of cards.
static std::vector<std::shared_ptr<ItemData>> TicketsFor(GachaType type, int gachaId, int draws) {
  std::vector<std::shared_ptr<ItemData>> tickets;
  for (const auto& item : Player().ItemList()) {
    const MasterItem* const row =
        item->Count > 0 && item->ItemType == ItemType::GachaTicket ? item->template Master<MasterItem>() : nullptr;
    if (row && row->ArgumentNum2 == draws && PlayerRules::IsTicketFor(*row, type, gachaId)) tickets.push_back(item);
  }
  return tickets;
}
std::shared_ptr<ItemData> GachaUtility::GetGachaTicketItemData(GachaType type, int gachaId, int draws) {
  const auto tickets = TicketsFor(type, gachaId, draws);
  return tickets.empty() ? nullptr : tickets.front();
}
int GachaUtility::GetGachaTicketNum(GachaType type, int gachaId, int draws) {
  int count = 0;
  for (const auto& ticket : TicketsFor(type, gachaId, draws)) count += ticket->Count;
  return count;
}
bool GachaUtility::HasGachaTicket(GachaType type, int gachaId) {
  return GetGachaTicketItemData(type, gachaId, 1) || GetGachaTicketItemData(type, gachaId, 10);
}

bool GachaUtility::IsLotOnceDiscountMode(const GachaSchedule& gacha) {
  const bool isToday = Session<DiscountDay>().day == ServerClock::DayOf(ServerClock::CurrentTimeNum());
  return gacha.OnceDiscountFlag && std::ranges::any_of(Player().GachaDiscountList, [&](const auto& one) {
           return one.GachaId == gacha.GachaId && (one.TodayExecuteFlag || !isToday);
         });
}

static bool IsInTime(const GachaSchedule& gacha) {
  return DateTimeExtension::IsTimeInRange(ServerClock::CurrentTimeNum(), gacha.StartTime, gacha.EndTime);
}
bool GachaUtility::IsOn(int gachaId) {
  return std::ranges::any_of(Player().GachaScheduleList,
                             [=](const auto& gacha) { return gacha.GachaId == gachaId && IsInTime(gacha); });
}

static int OrderOf(const GachaSchedule& gacha) {
  switch (GachaType(gacha.GachaType)) {
    case GachaType::Event: return 1;
    case GachaType::Rare: return 2;
    case GachaType::Ticket: return 3;
    default: return 4;
  }
}
std::vector<GachaSchedule> GachaDataUtility::DisplayableDataList() {
  std::vector<GachaSchedule> shown;
  const GachaSchedule *rare = nullptr, *forFriends = nullptr;
  for (const GachaSchedule& gacha : Player().GachaScheduleList) {
    if (!IsInTime(gacha)) continue;
    const auto type = GachaType(gacha.GachaType);
    if (type == GachaType::Event || (type == GachaType::Ticket && GachaUtility::HasGachaTicket(type, gacha.GachaId)))
      shown.push_back(gacha);
    if (type != GachaType::Rare && type != GachaType::Friend) continue;
    const GachaSchedule*& best = type == GachaType::Rare ? rare : forFriends;
    if (!best || gacha.Priority > best->Priority) best = &gacha;
  }
  for (const GachaSchedule* one : {rare, forFriends})
    if (one) shown.push_back(*one);
  std::ranges::stable_sort(shown, {}, OrderOf);
  return shown;
}

int GachaSettingData::AutoStrengthenBaseCardNo() const {
  const auto& cards = Player().CardList;
  return std::ranges::count(cards, autoStrengthenBaseCardNo, &Api::PlayerCard::CardNo) ? autoStrengthenBaseCardNo : 0;
}

static VX::LocalFlagSaveBase::Keys KeysOf(const GachaSchedule& gacha) { return {gacha.GachaId, gacha.StartTime}; }
bool GachaUtility::IsBrowsedGacha(const GachaSchedule& gacha) {
  return GachaType(gacha.GachaType) == GachaType::Friend ||
         LocalDataManager::Instance()->FlagSaveManager().IsFlag(FlagSaveCategoryConst::BrowsedGachaInfoView,
                                                                KeysOf(gacha));
}
void GachaUtility::RegisterBrowsedGacha(const GachaSchedule& gacha) {
  if (!IsBrowsedGacha(gacha))
    LocalDataManager::Instance()->FlagSaveManager().FlagOn(FlagSaveCategoryConst::BrowsedGachaInfoView, KeysOf(gacha));
}
}  // namespace Live
