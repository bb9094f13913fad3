// Stacks of items. An answer says how many the player has now, a request how many to use.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerItem {
  int ItemId = 0;  // its millions are the kind of item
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
  int StaminaItemId = 0;  // a PlayerItem's
  int Count = 0;          // used, in answers too
  FIELDS(PlayerStaminaRecoveryItem, StaminaItemId, Count)
};
struct PlayerCostumeList {  // copies of one costume in the closet
  int CostumeId = 0;
  int Count = 0;
  FIELDS(PlayerCostumeList, CostumeId, Count)
};

struct PlayerCoinInfo {
  int TotalCoin = 0;  // below 0: the balance is not told
  int PaidCoin = 0, FreeCoin = 0;
  FIELDS(PlayerCoinInfo, TotalCoin, PaidCoin, FreeCoin)
};
}  // namespace Live::Api
