// Queries for items, titles, levels, missions, gachas, exchanges and campaigns.
#pragma once

#include "game/data/master/queries/common.h"
#include "game/data/master/queries/player_rules.h"
#include "game/data/master/queries/returning_row.h"
#include "game/data/master/tables/campaigns.h"
#include "game/data/master/tables/missions.h"
#include "game/data/master/tables/shop.h"

namespace Live {
namespace MasterItemUtility {
inline constexpr MasterRow<&MasterItem::ItemId> FetchMasterItem{"master item is not found by item id (id:{0})"};
inline constexpr MasterRows<&MasterItem::ItemType> FetchByItemType{"master item is not found by item type (id:{0})"};
}  // namespace MasterItemUtility

namespace MasterTitleUtility {
inline constexpr MasterRow<&MasterTitle::TitleId> FetchMasterTitle{"master title is not found by title id (id:{0})"};
}  // namespace MasterTitleUtility

namespace MasterPlayerLevelUtility {
inline constexpr MasterRow<&MasterPlayerLevel::PlayerLevel> FetchMasterPlayerLevel{
    "MasterPlayerLevel is not found by level(level:{0})"};
inline bool IsHighest(int level) {
  return level >= PlayerRules::HighestRank(MasterDataDatabase::FetchAll<MasterPlayerLevel>(),
                                           MasterCommonUtility::GetNumber(MasterCommonKeyType::player_level_cap));
}
}  // namespace MasterPlayerLevelUtility

namespace MasterMissionOnlyUtility {
inline constexpr MasterRow<&MasterMissionOnly::MissionOnlyId> FetchOne{"MasterMissionOnly is not found.(id:{0})"};
}  // namespace MasterMissionOnlyUtility
namespace MasterMissionDailyUtility {
inline constexpr MasterRow<&MasterMissionDaily::MissionDailyId> FetchOne{"MasterMissionDaily is not found.(id:{0})"};
}  // namespace MasterMissionDailyUtility
namespace MasterMissionWeeklyUtility {
inline constexpr MasterRow<&MasterMissionWeekly::MissionWeeklyId> FetchOne{"MasterMissionWeekly is not found.(id:{0})"};
}  // namespace MasterMissionWeeklyUtility
namespace MasterMissionEventUtility {
inline constexpr MasterRow<&MasterMissionEvent::MissionEventId> FetchOne{"MasterMissionEvent is not found.(id:{0})"};
}  // namespace MasterMissionEventUtility

namespace MasterGachaUtility {
inline constexpr ReturningRow<&MasterGacha::GachaId, &MasterGacha::StartTime> FetchOne{
    "master gacha is not found by gacha id (id:{0})"};
}  // namespace MasterGachaUtility
namespace MasterGachaNameUtility {
inline constexpr MasterRow<&MasterGachaName::GachaId> FetchOne{"MasterGachaName is not found.(id:{0})"};
}  // namespace MasterGachaNameUtility
namespace MasterExchangeUtility {
inline constexpr MasterRow<&MasterExchange::MasterExchangeId> FetchOne{"MasterExchange is not found.(id:{0})"};
}  // namespace MasterExchangeUtility

namespace MasterCampaignUtility {
inline constexpr MasterRow<&MasterCampaign::CampaignId> FetchOne{"MasterCampaign is not found by campaign id (id:{0})"};
}  // namespace MasterCampaignUtility
}  // namespace Live
