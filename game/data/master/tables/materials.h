// The tables of materials for evolving and strengthening cards.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// A material for evolving. The player owns it as an item of type EvolveMaterial.
struct MasterEvolveMaterial {
  static constexpr std::string_view tableName = "master_evolve_material";
  int EvolveMaterialId = 0;
  std::string MbMaterialNameId;
  std::string MbMaterialTextId;
  int EvolveMaterialRarity = 0;
  int Attribute = 0;  // AttributeType
  int MaxStackNum = 0;

  std::string MaterialName() const { return TextOf(MbMaterialNameId); }
  std::string MaterialText() const { return TextOf(MbMaterialTextId); }
  FIELDS(MasterEvolveMaterial, EvolveMaterialId, MbMaterialNameId, MbMaterialTextId, EvolveMaterialRarity, Attribute,
         MaxStackNum)
};

// The materials that are needed to evolve a card.
struct MasterEvolveTable {
  static constexpr std::string_view tableName = "master_evolve_table";
  int CardRarity = 0;  // the RarityType before the card evolves
  int Attribute = 0;   // AttributeType
  int MaterialId1 = 0, MaterialCount1 = 0;
  int MaterialId2 = 0, MaterialCount2 = 0;
  int MaterialId3 = 0, MaterialCount3 = 0;
  int MaterialId4 = 0, MaterialCount4 = 0;
  FIELDS(MasterEvolveTable, CardRarity, Attribute, MaterialId1, MaterialCount1, MaterialId2, MaterialCount2,
         MaterialId3, MaterialCount3, MaterialId4, MaterialCount4)
};

// A material for strengthening. The player owns it as an item of type Strengthen.
struct MasterStrengthenItem {
  static constexpr std::string_view tableName = "master_strengthen_item";
  int StrengthenItemId = 0;
  int StrengthenItemRarity = 0;  // RarityType
  std::string MbItemNameId;
  std::string MbItemTextId;
  int BaseExp = 0;           // the experience that one gives
  int BaseSkillLevelUp = 0;  // the chance that one raises the card's skill
  int MaxStackNum = 0;

  std::string ItemName() const { return TextOf(MbItemNameId); }
  std::string ItemText() const { return TextOf(MbItemTextId); }
  FIELDS(MasterStrengthenItem, StrengthenItemId, StrengthenItemRarity, MbItemNameId, MbItemTextId, BaseExp,
         BaseSkillLevelUp, MaxStackNum)
};

// Periods in which a great success of strengthening is more likely.
struct MasterSuccessProbability {
  static constexpr std::string_view tableName = "master_success_probability";
  int Priority = 0;
  int CampaignArgument = 0;
  int64_t StartTime = 0;
  int64_t EndTime = 0;
  FIELDS(MasterSuccessProbability, Priority, CampaignArgument, StartTime, EndTime)
};
}  // namespace Live
