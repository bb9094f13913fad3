// The tables of items, titles, presents and player levels.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// An item that the player owns in a quantity. Cards, costumes and materials have tables of their own.
struct MasterItem {
  static constexpr std::string_view tableName = "master_item";
  int ItemId = 0;
  int ItemType = 0;
  std::string MbItemNameId;
  std::string MbItemTextId;
  int ArgumentNum1 = 0;  // of a ticket: 1 for most gachas, 2 for one
  int ArgumentNum2 = 0;  // of a ticket: how many draws it pays; of food: stamina, 0 for all of it
  int ArgumentId1 = 0;   // of a ticket: the gacha for which it is, 0 for any
  int EventId = 0;
  int MaxStackNum = 0;

  std::string ItemName() const { return TextOf(MbItemNameId); }
  std::string ItemText() const { return TextOf(MbItemTextId); }
  FIELDS(MasterItem, ItemId, ItemType, MbItemNameId, MbItemTextId, ArgumentNum1, ArgumentNum2, ArgumentId1, EventId,
         MaxStackNum)
};

// A title that the player can earn and show.
struct MasterTitle {
  static constexpr std::string_view tableName = "master_title";
  int TitleId = 0;
  int TitleType = 0;  // the picture that is shown until the player has earned it
  std::string MbClearConditionTextId;
  std::string MbClearTextId;
  std::string MbTitleNameId;
  int64_t StartTime = 0;
  int Effect = 0;  // 1: it has a shine effect

  std::string ClearConditionText() const { return TextOf(MbClearConditionTextId); }
  std::string ClearText() const { return TextOf(MbClearTextId); }
  std::string TitleName() const { return TextOf(MbTitleNameId); }
  FIELDS(MasterTitle, TitleId, TitleType, MbClearConditionTextId, MbClearTextId, MbTitleNameId, StartTime, Effect)
};

// The reason that is shown for a present.
struct MasterPresentWord {
  static constexpr std::string_view tableName = "master_present_word";
  std::string MbWordId;

  std::string Word() const { return TextOf(MbWordId); }
  FIELDS(MasterPresentWord, MbWordId)
};

// A level of the player.
struct MasterPlayerLevel {
  static constexpr std::string_view tableName = "master_player_level";
  int PlayerLevel = 0;
  int RequireExp = 0;  // experience to the next level
  int TotalExp = 0;    // experience from the first level to this one
  int MaxStaminaNum = 0;
  int MaxFriendNum = 0;
  FIELDS(MasterPlayerLevel, PlayerLevel, RequireExp, TotalExp, MaxStaminaNum, MaxFriendNum)
};
}  // namespace Live
