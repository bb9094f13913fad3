// The days of the login bonuses: by their own id, or by their group and the day's number.
#pragma once

#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/login_bonuses.h"

namespace Live {
namespace MasterLoginBonusDailyUtility {
using Row = MasterLoginBonusDaily;
inline constexpr MasterOverloads FetchMasterLoginBonusDaily{
    MasterRow<&Row::LoginBonusDailyId>{"master loginbonusdaily is not found.(id:{0}) "},
    MasterRow<&Row::LoginBonusDailyGroup, &Row::DayCount>{
        "master loginbonusdaily is not found.(group:{0},daycount:{1}) "}};
inline constexpr MasterRows<&Row::LoginBonusDailyGroup> FetchMasterLoginBonusDailyListByGroup{
    "master loginbonusdaily is not found.(group:{0}) "};
}  // namespace MasterLoginBonusDailyUtility

namespace MasterLoginBonusRookieUtility {
using Row = MasterLoginBonusRookie;
inline constexpr MasterOverloads FetchMasterLoginBonusRookie{
    MasterRow<&Row::LoginBonusRookieId>{"master loginbonusrookie is not found.(id:{0}) "},
    MasterRow<&Row::LoginBonusRookieGroup, &Row::DayCount>{
        "master loginbonusrookie is not found.(group:{0},daycount:{1}) "}};
inline constexpr MasterRows<&Row::LoginBonusRookieGroup> FetchMasterLoginBonusRookieListByGroup{
    "master loginbonusrookie is not found.(group:{0}) "};
}  // namespace MasterLoginBonusRookieUtility

namespace MasterLoginBonusComebackUtility {
using Row = MasterLoginBonusComeback;
inline constexpr MasterOverloads FetchMasterLoginBonusComeback{
    MasterRow<&Row::LoginBonusComebackId>{"master loginbonuscomeBack is not found.(id:{0}) "},
    MasterRow<&Row::LoginBonusComebackGroup, &Row::DayCount>{
        "master loginbonuscomeBack is not found.(group:{0},dayCount:{1}) "}};
inline constexpr MasterRows<&Row::LoginBonusComebackGroup> FetchMasterLoginBonusComebackListByGroup{
    "master loginbonuscomeBack is not found.(group:{0}) "};
}  // namespace MasterLoginBonusComebackUtility

namespace MasterLoginBonusEventUtility {
using Row = MasterLoginBonusEvent;
inline constexpr MasterOverloads FetchMasterLoginBonusEvent{
    MasterRow<&Row::LoginBonusEventId>{"master loginbonusevent is not found.(id:{0}) "},
    MasterRow<&Row::LoginBonusEventGroup, &Row::DayCount>{
        "master loginbonusevent is not found.(group:{0},daycount:{1}) "}};
inline constexpr MasterRows<&Row::LoginBonusEventGroup> FetchMasterLoginBonusEventListByGroup{
    "master loginbonusevent is not found.(group:{0}) "};
}  // namespace MasterLoginBonusEventUtility
}  // namespace Live
