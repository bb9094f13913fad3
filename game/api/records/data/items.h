// Items with their counts. In an answer, Count is the player's new total; in a request, it is the number to use.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerItem {
  int ItemId = 0;  // the ItemType is ItemId / 1,000,000
  int Count = 0;
  FIELDS(PlayerItem, ItemId, Count)
};
struct PlayerStrengthenItem {
  int StrengthenItemId = 0;
  int Count = 0;
  FIELDS(PlayerStrengthenItem, StrengthenItemId, Count)
};
struct PlayerEvolveMaterial {
  int MaterialId = 0;
  int Count = 0;
  FIELDS(PlayerEvolveMaterial, MaterialId, Count)
};
struct PlayerStaminaRecoveryItem {
  int StaminaItemId = 0;  // the ItemId of a PlayerItem
  int Count = 0;          // the number of used items, also in answers
  FIELDS(PlayerStaminaRecoveryItem, StaminaItemId, Count)
};
struct PlayerCostumeList {  // the number of copies of a costume in the closet
  int CostumeId = 0;
  int Count = 0;
  FIELDS(PlayerCostumeList, CostumeId, Count)
};

struct PlayerCoinInfo {
  int TotalCoin = 0;  // negative if the server does not send the balance
  int PaidCoin = 0, FreeCoin = 0;
  FIELDS(PlayerCoinInfo, TotalCoin, PaidCoin, FreeCoin)
};
}  // namespace Live::Api
