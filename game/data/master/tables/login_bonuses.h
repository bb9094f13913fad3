// The tables of login bonuses.
#pragma once

#include "game/data/config/item_data_simple.h"
#include "game/data/master/master_text.h"

namespace Live {
// One day of a login bonus. Each reward has an ItemType, an id and an amount; a reward without an id is empty.
struct MasterLoginBonus {
  int DayCount = 0;  // the first day is 1
  int IconFileId = 0;
  int RewardType1 = 0, RewardId1 = 0, RewardCount1 = 0;
  int RewardType2 = 0, RewardId2 = 0, RewardCount2 = 0;
  int RewardType3 = 0, RewardId3 = 0, RewardCount3 = 0;
  int RewardType4 = 0, RewardId4 = 0, RewardCount4 = 0;
  int64_t StartTime = 0, EndTime = 0;

  std::vector<ItemDataSimple> Gifts() const {
    std::vector<ItemDataSimple> gifts;
    for (const ItemDataSimple& gift : {ItemDataSimple(ItemType(RewardType1), RewardId1, RewardCount1),
                                       ItemDataSimple(ItemType(RewardType2), RewardId2, RewardCount2),
                                       ItemDataSimple(ItemType(RewardType3), RewardId3, RewardCount3),
                                       ItemDataSimple(ItemType(RewardType4), RewardId4, RewardCount4)})
      if (gift.itemId) gifts.push_back(gift);
    return gifts;
  }
  FIELDS(MasterLoginBonus, DayCount, IconFileId, RewardType1, RewardId1, RewardCount1, RewardType2, RewardId2,
         RewardCount2, RewardType3, RewardId3, RewardCount3, RewardType4, RewardId4, RewardCount4, StartTime, EndTime)
};

// A day of the bonus for all players.
struct MasterLoginBonusDaily : MasterLoginBonus {
  static constexpr std::string_view tableName = "master_login_bonus_daily";
  int LoginBonusDailyId = 0;
  int LoginBonusDailyGroup = 0;  // the number that all days of one bonus share
  int LoginBg = 0;               // the background picture
  std::string MbLbDailyId;

  std::string LbDaily() const { return TextOf(MbLbDailyId); }
  FIELDS_OF(MasterLoginBonusDaily, MasterLoginBonus, LoginBonusDailyId, LoginBonusDailyGroup, LoginBg, MbLbDailyId)
};

// A day of the bonus for new players.
struct MasterLoginBonusRookie : MasterLoginBonus {
  static constexpr std::string_view tableName = "master_login_bonus_rookie";
  int LoginBonusRookieId = 0;
  int LoginBonusRookieGroup = 0;  // the number that all days of one bonus share
  int LoginBg = 0;                // the background picture
  std::string MbLbRookieId;

  std::string LbRookie() const { return TextOf(MbLbRookieId); }
  FIELDS_OF(MasterLoginBonusRookie, MasterLoginBonus, LoginBonusRookieId, LoginBonusRookieGroup, LoginBg, MbLbRookieId)
};

// A day of the bonus for returning players.
struct MasterLoginBonusComeback : MasterLoginBonus {
  static constexpr std::string_view tableName = "master_login_bonus_comeback";
  int LoginBonusComebackId = 0;
  int LoginBonusComebackGroup = 0;  // the number that all days of one bonus share
  int TargetComebackDay = 0;
  std::string MbLbComebackId;

  std::string LbComeback() const { return TextOf(MbLbComebackId); }
  FIELDS_OF(MasterLoginBonusComeback, MasterLoginBonus, LoginBonusComebackId, LoginBonusComebackGroup,
            TargetComebackDay, MbLbComebackId)
};

// A day of the bonus during an event.
struct MasterLoginBonusEvent : MasterLoginBonus {
  static constexpr std::string_view tableName = "master_login_bonus_event";
  int LoginBonusEventId = 0;
  int LoginBonusEventGroup = 0;  // the number that all days of one bonus share
  std::string MbLbEventId;

  std::string LbEvent() const { return TextOf(MbLbEventId); }
  FIELDS_OF(MasterLoginBonusEvent, MasterLoginBonus, LoginBonusEventId, LoginBonusEventGroup, MbLbEventId)
};

// A reward for a total number of login days.
struct MasterLoginBonusTotal {
  static constexpr std::string_view tableName = "master_login_bonus_total";
  int LoginBonusTotalId = 0;
  int DayCount = 0;
  std::string IconFileName;
  int RewardType1 = 0, RewardId1 = 0, RewardCount1 = 0;
  int RewardType2 = 0, RewardId2 = 0, RewardCount2 = 0;
  int RewardType3 = 0, RewardId3 = 0, RewardCount3 = 0;
  int RewardType4 = 0, RewardId4 = 0, RewardCount4 = 0;
  int64_t StartTime = 0, EndTime = 0;
  FIELDS(MasterLoginBonusTotal, LoginBonusTotalId, DayCount, IconFileName, RewardType1, RewardId1, RewardCount1,
         RewardType2, RewardId2, RewardCount2, RewardType3, RewardId3, RewardCount3, RewardType4, RewardId4,
         RewardCount4, StartTime, EndTime)
};

// The words of an idol when a login bonus opens and closes.
struct MasterLoginBonusCharacter {
  static constexpr std::string_view tableName = "master_login_bonus_character";
  int CharacterId = 0;
  int UseLogin = 0;  // LoginBonusType
  std::string StartVoiceFile, MbLoginStartWordId;
  std::string EndVoiceFile, MbLoginEndWordId;

  std::string LoginStartWord() const { return TextOf(MbLoginStartWordId); }
  std::string LoginEndWord() const { return TextOf(MbLoginEndWordId); }
  FIELDS(MasterLoginBonusCharacter, CharacterId, UseLogin, StartVoiceFile, MbLoginStartWordId, EndVoiceFile,
         MbLoginEndWordId)
};
}  // namespace Live
