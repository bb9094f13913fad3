/*
 * Checks the arithmetic on rarities and item types, and the message ids, with an eye to the values
 * just outside each enumeration, which must give NONE, 0 or an empty id.
 */
#include "game/data/config/game_const.h"

#include <gtest/gtest.h>

#include "game/data/config/game_enum_utility.h"

namespace Live {
namespace {
using namespace GameEnumUtility;

TEST(GameConst, EvolvesRarities) {
  const RarityType steps[][2] = {{RarityType::N, RarityType::NPlus},
                                 {RarityType::R, RarityType::RPlus},
                                 {RarityType::SR, RarityType::SRPlus},
                                 {RarityType::UR, RarityType::URPlus},
                                 {RarityType::NONE, RarityType::NONE}};
  // Both forms go through both conversions: evolving an evolved rarity gives it back unchanged,
  // and so does taking a plain one back to its plain form.
  for (const auto& [before, after] : steps)
    for (const RarityType rarity : {before, after}) {
      EXPECT_EQ(GameConst::ToSimpleRarity(rarity), before);
      EXPECT_EQ(GetEvolveRarity(rarity), after);
    }
  EXPECT_EQ(GetEvolveRarity(RarityType(9)), RarityType::NONE);
}

TEST(GameConst, PutsKindsIntoBits) {
  using enum ItemType;
  EXPECT_EQ(RarityTypeConvToBitflg(RarityType::URPlus), RarityBitFlg::URPlus);
  // 85 is 1 + 4 + 16 + 64, the bits of the four plain rarities. 256 would stand for value 9, past
  // URPlus (8), and is ignored.
  EXPECT_EQ(RarityBitFlgConvToType(RarityBitFlg(85 + 256)),
            (std::vector{RarityType::N, RarityType::R, RarityType::SR, RarityType::UR}));
  // The kinds come out in the order of their values, Money (7) before Card (19), however the bits
  // were put together.
  EXPECT_EQ(ItemBitFlgConvToType(ItemBitFlg(int(ItemTypeConvToBitflg(Money)) | int(ItemBitFlg::Card))),
            (std::vector{Money, Card}));
  // Story (21) lies past the last type with a bit, and NONE lies before the first.
  EXPECT_EQ(int(ItemTypeConvToBitflg(Story)) + int(ItemTypeConvToBitflg(NONE)), 0);
  // The millions of an id are its type: 19'999'999 is the last id of type 19, and 999'999 is still
  // below type 1.
  EXPECT_EQ(ConvItemIdToType(19'999'999), Card);
  EXPECT_EQ(ConvItemIdToType(999'999), NONE);
}

TEST(GameConst, NamesThings) {
  EXPECT_EQ(GameConst::GetItemGeneralTermWrdId(ItemType::Story), "WRD20000019");
  EXPECT_EQ(GameConst::GetItemGeneralTermWrdId(ItemType(22)), "");
  EXPECT_EQ(GameConst::GetItemUnitWrdId(ItemType::FriendPoint), "");
  EXPECT_EQ(GameConst::GetItemUnitWrdId(ItemType::Music), "WRD00001006");
  EXPECT_EQ(GameConst::GetExchangeItemTypeWrdId(ItemType::PaidMoneyFree), "WRD80001145");
  // 5 lies in the gap between Expert and Tutorial.
  EXPECT_EQ(GameConst::GetDifficultyWrdId(DifficultyType(5)), "");
}
}  // namespace
}  // namespace Live
