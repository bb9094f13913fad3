/*
 * Applies each filter of a table to one color and compares the result with the expected one,
 * naming the row when they differ.
 */
#include "game/stage/render/color_correction.h"

#include <gtest/gtest.h>
#include <glm/geometric.hpp>
#include <glm/mat4x4.hpp>

using namespace Live::ColorCorrection;
using namespace engine;

TEST(ColorCorrection, GradesColors) {
  // The rate multiplies the steps, so 255 * 0.5 must give the same as 127.5.
  const struct {
    const char* what;
    mat4 filter;
    vec3 from, to;
  } cases[] = {
      {"no contrast", Contrast(0), {0.2f, 0.5f, 0.9f}, {0.2f, 0.5f, 0.9f}},
      {"double contrast", Contrast(127.5f), {0.5f, 0.75f, 0.25f}, {0.5f, 1, 0}},
      {"double contrast of twice as many steps", Contrast(255, 0.5f), {0.5f, 0.75f, 0.25f}, {0.5f, 1, 0}},
      {"half contrast", Contrast(-255), {1, 0.5f, 0}, {0.75f, 0.5f, 0.25f}},
      {"brighter", Brightness(51), {0.1f, 0.2f, 0.3f}, {0.3f, 0.4f, 0.5f}},
      {"a quarter red", Blend({1, 0, 0, 0.25f}), {0, 1, 1}, {0.25f, 0.75f, 0.75f}},
      {"half of a tint", Add({0.2f, 0.4f, 0, 0.5f}), {0.1f, 0.1f, 0.1f}, {0.2f, 0.3f, 0.1f}},
      {"grey", Monochrome(1), {1, 0, 0}, {0.299f, 0.299f, 0.299f}},
      {"sepia", Sepia(1), {1, 1, 1}, {0.9412f, 0.7843f, 0.5686f}},
  };
  // The distance covers all three channels at once. Its limit leaves room for rounded values, such
  // as 0.9412 for 240 / 255 = 0.94118.
  for (const auto& [what, filter, from, to] : cases)
    EXPECT_LT(glm::distance(vec3(filter * vec4(from, 1)), to), 0.001f) << what;
}
