/*
 * Checks small helpers for flags, conversions and encrypted values by their results, mostly at the
 * edges: empty sets, zero, wrong types and unreadable text.
 */
#include <gtest/gtest.h>

#include "game/actions/framework/bit_flags_misc.h"
#include "game/actions/framework/convert_utility.h"
#include "game/actions/framework/crc16.h"  // checks itself while it compiles
#include "game/actions/framework/crypted_holder.h"

namespace VX {
namespace {
using namespace HXBase::Utility;

enum class Rarity { N = 1, R = 2, SR = 4 };
NAMES(Rarity, N, R, SR)

TEST(BitFlagsMisc, SearchesAllOrAny) {
  using namespace Common::BitFlagsMisc;
  EXPECT_TRUE(Search(7, 5));
  // 4 has only one of the two bits in 5, and Search wants them all.
  EXPECT_FALSE(Search(4, 5));
  EXPECT_FALSE(SearchOR(7, {}));
  // A set without bits counts as contained in any value, even in 0.
  EXPECT_TRUE(SearchOR(0, {8, 0}));
  EXPECT_FALSE(SearchAND(Rarity::R, {Rarity::R, Rarity::N}));
  // Adding gives 1 + 2 + 4 = 7; removing 1 and 2 leaves 4.
  EXPECT_EQ(Remove(Add(1, {2, 4}), {1, 2}), 4);
  EXPECT_TRUE(IsEnableAll(Rarity(7)));
  EXPECT_FALSE(IsEnableAll(Rarity(6)));
}

TEST(ConvertUtility, TurnsValuesIntoOthers) {
  EXPECT_EQ(ConvertUtility::ConvertBRtoLineBreak("a<br><br>b"), "a\n\nb");
  EXPECT_TRUE(ConvertUtility::ConvertIntToBool(2) && !ConvertUtility::ConvertIntToBool(-1));
  EXPECT_EQ(ConvertUtility::ConvertCheckToUint(5u), 5);
  // A text isn't converted, even if it looks like a number; it gives this fixed value.
  EXPECT_EQ(ConvertUtility::ConvertCheckToUint("5"), 999999999);
  EXPECT_EQ(ConvertUtility::ConvertForceInt(Rarity::SR), 4);
  EXPECT_ANY_THROW(ConvertUtility::ConvertForceInt(Value()));
  EXPECT_EQ(ConvertUtility::ConvertByteToDateTime("1970-01-02 00:00:00").seconds, 86400);
  EXPECT_EQ(ConvertUtility::ConvertByteToDateTime("soon").seconds, 0);
  EXPECT_EQ(ConvertUtility::ConvertColor32ToColor(255, 0, 51, 255), Color(1, 0, 0.2f, 1));
}

TEST(CryptedHolder, HoldsNumbersWithTheirType) {
  Live::CryptedValue::Holder held;
  EXPECT_EQ(held.GetString(), "");
  held.Save(-42);
  EXPECT_EQ(held.GetIntValue(), -42);
  // Reading a number as the other type gives 0, not a converted value.
  EXPECT_EQ(held.GetFloatValue(), 0);
  held.Save(0.25f);
  EXPECT_EQ(held.GetFloatValue(), 0.25f);
  EXPECT_EQ(held.GetIntValue(), 0);
  held.Save("42");
  EXPECT_EQ(held.GetString(), "42");
  EXPECT_EQ(held.GetIntValue(), 0);
}
}  // namespace
}  // namespace VX
