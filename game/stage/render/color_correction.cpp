/*
 * Builds filters as matrices that scale the channels and shift them by the fourth column, which
 * the 1 in (r, g, b, 1) brings in. Toned also mixes the channels.
 */
#include "game/stage/render/color_correction.h"

#include <algorithm>

#include <glm/mat4x4.hpp>

namespace Live::ColorCorrection {
using namespace engine;

static mat4 Scaled(float factor, const vec3& offset) {
  mat4 matrix(1);
  for (const int i : {0, 1, 2}) matrix[i][i] = factor;
  matrix[3] = vec4(offset, 1);
  return matrix;
}

mat4 Add(const Color& color, float rate) { return Scaled(1, vec3(color) * color.a * rate); }
mat4 Blend(const Color& color, float rate) { return Scaled(1 - color.a * rate, vec3(color) * color.a * rate); }
mat4 Brightness(float steps, float rate) { return Scaled(1, vec3(steps * rate / 255)); }

mat4 Contrast(float steps, float rate) {
  constexpr float most = 254;  // at 255 it would be endless
  // 127.5 steps give 1 / (1 - 0.5) = 2. The offset 0.5 - 1 = -0.5 then keeps middle grey: 2 * 0.5
  // - 0.5 = 0.5.
  const float factor = 1 / (1 - std::min(steps * rate, most) / 255);
  return Scaled(factor, vec3(0.5f - 0.5f * factor));
}

// Every channel gets a share of its own of the brightness.
static mat4 Toned(float share, const vec3& tone) {
  // The weights add up to 1, so with a full share white becomes the tone itself.
  constexpr vec3 luma(0.299f, 0.587f, 0.114f);
  mat4 matrix = Scaled(1 - share, vec3(0));
  for (const int from : {0, 1, 2})
    for (const int to : {0, 1, 2}) matrix[from][to] += share * luma[from] * tone[to];
  return matrix;
}
mat4 Monochrome(float share, float rate) { return Toned(share * rate, vec3(1)); }
mat4 Sepia(float share, float rate) { return Toned(share * rate, vec3(240, 200, 145) / 255.0f); }
}  // namespace Live::ColorCorrection
