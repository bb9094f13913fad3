#include "game/resources/crypted_value.h"

#include <gtest/gtest.h>

namespace Live {
TEST(CryptedValue, TextsComeBackAndEqualOnesStayEqual) {
  for (const char* text : {"", "a", "card/card_h/card_h_00010101", "レモン線"}) {
    const std::string hidden = CryptedValue::cryptString(text, CryptDatabase::seed);
    EXPECT_EQ(hidden.size(), 2 * std::string(text).size() + 2);
    EXPECT_EQ(hidden, CryptedValue::cryptString(text, CryptDatabase::seed));
    EXPECT_EQ(CryptedValue::decryptString(hidden), text);
    EXPECT_EQ(CryptedValue::decryptString(CryptedValue::cryptString(text)), text);
  }
  EXPECT_EQ(CryptedValue::cryptString("ab", 1), "600201");
}

// A file that was written once has to be read for ever.
TEST(CryptedValue, BytesAreHiddenInStripes) {
  for (const size_t size : {0, 1, 2, 7, 60, 61, 500}) {
    std::string expected(size, 'x'), bytes = expected;
    const size_t period = size % 61 + 7;
    uint8_t mask = 0xa7;
    for (size_t i = 1; i < size; ++i)
      if (i % period) expected[i] = char('x' ^ mask);
      else mask = uint8_t(~mask);
    CryptedValue::XORLenZebra(bytes);
    EXPECT_EQ(bytes, expected) << size;
    CryptedValue::XORLenZebra(bytes);
    EXPECT_EQ(bytes, std::string(size, 'x')) << size;
    CryptedValue::XORLenCustom(bytes);
    EXPECT_EQ(bytes == std::string(size, 'x'), size < 2) << size;
    CryptedValue::XORLenCustom(bytes);
    EXPECT_EQ(bytes, std::string(size, 'x')) << size;
  }
}
}  // namespace Live
