#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>

namespace engine {
// The distance from the middle of a pixel to a straight edge that crosses it, calculated from the covered share and the
// direction of the edge. If the edge cuts off a corner, the share grows with the square of the distance, and otherwise
// linearly.
static float DepthInPixel(float share, float gx, float gy) {
  gx = std::fabs(gx);
  gy = std::fabs(gy);
  if (gx < gy) std::swap(gx, gy);
  const float corner = 0.5f * gy / gx;  // the covered share when the edge reaches the first corner
  if (share < corner) return std::sqrt(2 * gx * gy * share) - 0.5f * (gx + gy);
  if (share <= 1 - corner) return (share - 0.5f) * gx;
  return 0.5f * (gx + gy) - std::sqrt(2 * gx * gy * (1 - share));
}

Coverage MakeField(const Coverage& drawn, int spread, bool isExact) {
  if (drawn.pixels.empty()) return drawn;
  Coverage field{drawn.left - spread, drawn.top + spread, drawn.width + 2 * spread, drawn.height + 2 * spread, {}};
  // One more pixel on each side, so that every pixel has neighbours.
  const int width = field.width + 2, height = field.height + 2, border = spread + 1;
  thread_local std::vector<float> share, nearest;
  share.assign(size_t(width * height), 0);
  nearest.assign(size_t(width * height), float((spread + 1) * (spread + 1)));
  for (int y = 0; y < drawn.height; ++y)
    for (int x = 0; x < drawn.width; ++x)
      share[size_t((y + border) * width + x + border)] = float(drawn.pixels[size_t(y * drawn.width + x)]) / 255;

  // Each pixel on the outline contains a short piece of it. All pixels around it are updated with their distance to
  // this piece.
  for (int y = border - 1; y <= border + drawn.height; ++y)
    for (int x = border - 1; x <= border + drawn.width; ++x) {
      const float* at = &share[size_t(y * width + x)];
      const float here = *at;
      if (here <= 0 || (here >= 1 && at[-1] > 0 && at[1] > 0 && at[-width] > 0 && at[width] > 0)) continue;
      const float* up = at - width;
      const float* down = at + width;
      float gx = up[1] + down[1] - up[-1] - down[-1] + 1.4142f * (at[1] - at[-1]);
      float gy = down[-1] + down[1] - up[-1] - up[1] + 1.4142f * (down[0] - up[0]);
      const float length = std::sqrt(gx * gx + gy * gy);
      if (length < 1e-3f) gx = 1, gy = 0;  // a stroke that is thinner than a pixel
      else gx /= length, gy /= length;
      const float depth = DepthInPixel(here, gx, gy);
      const float half = 0.5f / std::max(std::fabs(gx), std::fabs(gy));  // half the length of the piece
      const int left = std::max(x - border, 0), right = std::min(x + border, width - 1);
      const int top = std::max(y - border, 0), bottom = std::min(y + border, height - 1);
      for (int v = top; v <= bottom; ++v) {
        const float dy = float(v - y);
        float* row = &nearest[size_t(v * width)];
        for (int u = left; u <= right; ++u) {
          const float dx = float(u - x);
          const float across = dx * gx + dy * gy + depth;
          const float along = std::max(std::fabs(dy * gx - dx * gy) - half, 0.f);
          row[u] = std::min(row[u], across * across + along * along);
        }
      }
    }

  field.pixels.resize(size_t(field.width * field.height));
  const float scale = 127.5f / float(spread);
  for (int y = 0; y < field.height; ++y)
    for (int x = 0; x < field.width; ++x) {
      const size_t at = size_t((y + 1) * width + x + 1);
      const float here = share[at];
      float depth = std::copysign(std::sqrt(nearest[at]), here - 0.5f);
      if (isExact) depth = here <= 0 ? std::min(depth, -0.5f) : here >= 1 ? std::max(depth, 0.5f) : here - 0.5f;
      field.pixels[size_t(y * field.width + x)] = uint8_t(std::clamp(127.5f + depth * scale + 0.5f, 0.f, 255.f));
    }
  return field;
}
}  // namespace engine
