#include <algorithm>
#include <bit>

#include "engine/render/textures/texture.h"

namespace engine {
int LevelsOf(int width, int height) { return std::bit_width(unsigned(std::max(width, height))); }
size_t BytesOf(int width, int height, int levels, Pixels format) {
  size_t pixels = 0;
  for (int i = 0; i < levels; ++i) pixels += size_t(std::max(1, width >> i)) * size_t(std::max(1, height >> i));
  return pixels * size_t(KindOf(format).size);
}

void AddLevels(std::vector<std::byte>& rgba8, int width, int height) {
  const int levels = LevelsOf(width, height);
  rgba8.resize(BytesOf(width, height, levels, Pixels::Rgba8));
  auto* from = reinterpret_cast<uint8_t*>(rgba8.data());
  for (int level = 1; level < levels; ++level) {
    const int w = std::max(1, width / 2), h = std::max(1, height / 2);
    const int right = width > 1 ? 4 : 0, up = height > 1 ? width * 4 : 0;
    uint8_t* to = from + width * height * 4;
    for (int y = 0; y < h; ++y)
      for (int x = 0; x < w; ++x, to += 4) {
        const uint8_t* p = from + y * 2 * up + x * 2 * right;
        for (int i = 0; i < 4; ++i) to[i] = uint8_t((p[i] + p[i + right] + p[i + up] + p[i + up + right] + 2) / 4);
      }
    from += width * height * 4;
    width = w;
    height = h;
  }
}

std::vector<std::byte> Shrink(std::span<const std::byte> rgba8, glm::ivec2 from, glm::ivec2 to) {
  struct Share {  // of up to three old pixels in a new one, of 256
    int first;
    int parts[3];
  };
  const auto sharesOf = [](int old, int now) {
    std::vector<Share> shares;
    for (int i = 0; i < now; ++i) {
      const double ratio = double(old) / now, begin = i * ratio, end = begin + ratio;
      Share share{std::min(int(begin), old - 3), {}};
      int left = 256;
      for (int k = 0; k < 3; ++k) {
        const double at = share.first + k, part = std::min(end, at + 1) - std::max(begin, at);
        left -= share.parts[k] = k == 2 ? left : std::min(left, int(std::max(0.0, part) / ratio * 256 + 0.5));
      }
      shares.push_back(share);
    }
    return shares;
  };
  const std::vector<Share> columns = sharesOf(from.x, to.x), rows = sharesOf(from.y, to.y);
  std::vector<std::byte> shrunk(size_t(to.x) * size_t(to.y) * 4);
  auto* pixel = reinterpret_cast<uint8_t*>(shrunk.data());
  const auto* old = reinterpret_cast<const uint8_t*>(rgba8.data());
  for (const Share& row : rows)
    for (const Share& column : columns) {
      int sums[4] = {};
      for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
          const uint8_t* const its = old + (size_t(row.first + y) * size_t(from.x) + size_t(column.first + x)) * 4;
          for (int i = 0; i < 4; ++i) sums[i] += its[i] * row.parts[y] * column.parts[x];
        }
      for (int i = 0; i < 4; ++i) *pixel++ = uint8_t((sums[i] + (1 << 15)) >> 16);
    }
  return shrunk;
}
}  // namespace engine
