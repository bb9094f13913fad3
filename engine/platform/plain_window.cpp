#include "engine/platform/plain_window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <vector>

namespace engine::PlainWindow {
namespace {
// The window has blue in the lowest byte, the picture red.
uint32_t ToWindow(uint32_t pixel) { return (pixel & 0xff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16; }

// Counts the pixels that become different while rows are written. Some of the rows tell enough.
class ChangeMeter {
 public:
  void Begin() { counts_.fill(0), rows_ = 0, most = 0; }
  void Write(uint32_t* to, const uint32_t* from, int width) {
    if (rows_ % kEvery) std::transform(from, from + width, to, ToWindow);
    else Compare(to, from, width);
    if (++rows_ % kSide == 0) End();
  }
  void End() {
    most = std::max(most, float(*std::ranges::max_element(counts_)) * kEvery / (kSide * kSide));
    counts_.fill(0);
  }
  float most = 0;

 private:
  static constexpr int kSide = 32, kEvery = 4;
  void Compare(uint32_t* to, const uint32_t* from, int width) {
    for (int left = 0, square = 0; left < width; left += kSide, ++square) {
      const int end = std::min(left + kSide, width);
      int different = 0;
      for (int i = left; i < end; ++i) {
        const uint32_t old = to[i], now = ToWindow(from[i]);
        const auto differs = [&](int shift) {
          constexpr int seen = 10;
          return int(std::abs(int(old >> shift & 0xff) - int(now >> shift & 0xff)) > seen);
        };
        different += differs(0) | differs(8) | differs(16);
        to[i] = now;
      }
      if (size_t(square) < counts_.size()) counts_[size_t(square)] += different;
    }
  }
  std::array<int, 256> counts_{};
  int rows_ = 0;
} meter;
std::vector<float> differences;
}  // namespace

bool CanShow(SDL_Window* window) {
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  const SDL_Surface* surface = SDL_GetWindowSurface(window);
  return surface &&
         (surface->format->format == SDL_PIXELFORMAT_RGB888 || surface->format->format == SDL_PIXELFORMAT_ARGB8888);
}

vec2 Show(SDL_Window* window, const vec2& size, std::span<const Rect> places) {
  static std::vector<uint32_t> pixels;
  static std::vector<SDL_Rect> shown;
  shown.clear();
  differences.assign(places.size(), 0);
  SDL_Surface* surface = SDL_GetWindowSurface(window);
  if (!surface) return size;  // the window is closing
  const int wide = std::min(surface->w, int(size.x)), high = int(size.y);
  for (size_t i = 0; i < places.size(); ++i) {
    const Rect& place = places[i];
    const int x = int(place.min.x), y = int(place.min.y);
    const int width = std::min(wide, int(place.Max().x)) - x, height = int(place.size.y);
    if (width <= 0 || height <= 0) continue;
    constexpr int atOnce = 64;  // rows
    pixels.resize(size_t(width) * atOnce);
    meter.Begin();
    // The window counts its rows from the top.
    const int top = high - y - height, first = std::max(0, top + height - surface->h);
    for (int row = first; row < height; ++row) {
      const int read = (row - first) % atOnce;
      if (!read)
        glReadPixels(x, y + row, width, std::min(atOnce, height - row), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
      const uint32_t* from = &pixels[size_t(read) * size_t(width)];
      auto* to = reinterpret_cast<uint32_t*>(static_cast<std::byte*>(surface->pixels) +
                                             ptrdiff_t(high - 1 - y - row) * surface->pitch) +
                 x;
      meter.Write(to, from, width);
    }
    meter.End();
    differences[i] = meter.most;
    shown.push_back({x, top, width, std::min(height, surface->h - top)});
  }
  if (!shown.empty()) SDL_UpdateWindowSurfaceRects(window, shown.data(), int(shown.size()));
  return {surface->w, surface->h};
}
std::span<const float> Differences() { return differences; }
}  // namespace engine::PlainWindow
