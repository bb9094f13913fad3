#include "game/data/player/events/gacha_data.h"

#include <algorithm>

#include "game/api/records/data/kinds.h"
#include "game/data/master/tables/items.h"
#include "game/data/player/item_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/date_time_extension.h"
#include "game/resources/file_manager.h"

namespace Live {
using Api::GachaSchedule;

bool GachaUtility::HasTicketFor(int gachaId) {
  constexpr int onlyOneGacha = 2;  // a kind of ticket
  return std::ranges::any_of(DataManager::Instance()->PlayerData.ItemList(), [&](const auto& item) {
    const MasterItem* row =
        item->Count > 0 && item->ItemType == ItemType::GachaTicket ? item->template Master<MasterItem>() : nullptr;
    return row && row->ArgumentNum1 == onlyOneGacha && row->ArgumentId1 == gachaId;
  });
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
  const Ref<DataManager> session = DataManager::Instance();
  std::vector<GachaSchedule> shown;
  const GachaSchedule *rare = nullptr, *forFriends = nullptr;
  for (const GachaSchedule& gacha : session->PlayerData.GachaScheduleList) {
    if (!DateTimeExtension::IsTimeInRange(session->CurrentTimeNum(), gacha.StartTime, gacha.EndTime)) continue;
    const auto type = GachaType(gacha.GachaType);
    if (type == GachaType::Event || (type == GachaType::Ticket && GachaUtility::HasTicketFor(gacha.GachaId)))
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
