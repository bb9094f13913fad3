#include "engine/text/distance_field.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {
// An antialiased disc in the middle of a bitmap.
static Coverage Disc(int size, float radius) {
  Coverage disc{0, 0, size, size, {}};
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      int inside = 0;
      for (int i = 0; i < 256; ++i)
        inside += std::hypot(float(x) + (float(i % 16) + 0.5f) / 16 - float(size) / 2,
                             float(y) + (float(i / 16) + 0.5f) / 16 - float(size) / 2) < radius;
      disc.pixels.push_back(uint8_t(std::min(inside, 255)));
    }
  return disc;
}

TEST(Fields, TellTheWayToTheOutline) {
  const Coverage field = MakeField(Disc(24, 10.3f), 6, false);
  ASSERT_EQ(field.width, 36);
  EXPECT_EQ(field.left, -6);
  EXPECT_EQ(field.top, 6);
  for (int y = 0; y < 36; ++y)
    for (int x = 0; x < 36; ++x) {
      const float depth = 10.3f - std::hypot(float(x) - 17.5f, float(y) - 17.5f);
      const float found = (float(field.pixels[size_t(y * 36 + x)]) - 127.5f) / 127.5f * 6;
      EXPECT_NEAR(found, std::clamp(depth, -6.f, 6.f), 0.12f) << x << ", " << y;
    }
}

TEST(Fields, GiveBackTheExactPicture) {
  const Coverage disc = Disc(12, 4.4f), field = MakeField(disc, 1, true);
  for (int y = 0; y < 12; ++y)
    for (int x = 0; x < 12; ++x) {
      const float depth = (float(field.pixels[size_t((y + 1) * 14 + x + 1)]) - 127.5f) / 127.5f;
      EXPECT_NEAR(std::clamp(depth + 0.5f, 0.f, 1.f) * 255, disc.pixels[size_t(y * 12 + x)], 2) << x << ", " << y;
    }
}
}  // namespace engine
