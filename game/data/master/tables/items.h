// What the player has and is.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// Things that are held in numbers. Some types have tables of their own: cards, dresses, materials.
struct MasterItem {
  static constexpr std::string_view tableName = "master_item";
  int ItemId = 0;
  int ItemType = 0;
  std::string MbItemNameId;
  std::string MbItemTextId;
  int ArgumentNum1 = 0;  // of a ticket: GachaTicketCategory
  int ArgumentNum2 = 0;  // of a ticket: how many draws it pays; of food: stamina, 0 for all of it
  int ArgumentId1 = 0;   // of a ticket: the gacha for which it is, 0 for any
  int EventId = 0;
  int MaxStackNum = 0;

  std::string ItemName() const { return TextOf(MbItemNameId); }
  std::string ItemText() const { return TextOf(MbItemTextId); }
  FIELDS(MasterItem, ItemId, ItemType, MbItemNameId, MbItemTextId, ArgumentNum1, ArgumentNum2, ArgumentId1, EventId,
         MaxStackNum)
};

// An honour that the player can wear.
struct MasterTitle {
  static constexpr std::string_view tableName = "master_title";
  int TitleId = 0;
  int TitleType = 0;  // its picture before it is won
  std::string MbClearConditionTextId;
  std::string MbClearTextId;
  std::string MbTitleNameId;
  int StartTime = 0;
  int Effect = 0;  // 1: it shines

  std::string ClearConditionText() const { return TextOf(MbClearConditionTextId); }
  std::string ClearText() const { return TextOf(MbClearTextId); }
  std::string TitleName() const { return TextOf(MbTitleNameId); }
  FIELDS(MasterTitle, TitleId, TitleType, MbClearConditionTextId, MbClearTextId, MbTitleNameId, StartTime, Effect)
};

// Why something lies in the present box.
struct MasterPresentWord {
  static constexpr std::string_view tableName = "master_present_word";
  std::string MbWordId;

  std::string Word() const { return TextOf(MbWordId); }
  FIELDS(MasterPresentWord, MbWordId)
};

// From rank to rank.
struct MasterPlayerLevel {
  static constexpr std::string_view tableName = "master_player_level";
  int PlayerLevel = 0;
  int RequireExp = 0;  // to the next one
  int TotalExp = 0;    // from the first one to this one
  int MaxStaminaNum = 0;
  int MaxFriendNum = 0;
  FIELDS(MasterPlayerLevel, PlayerLevel, RequireExp, TotalExp, MaxStaminaNum, MaxFriendNum)
};
}  // namespace Live
