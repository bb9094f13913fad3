#include "engine/platform/plain_window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <vector>

namespace engine::PlainWindow {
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
  SDL_Surface* surface = SDL_GetWindowSurface(window);
  if (!surface) return size;  // the window is closing
  const int wide = std::min(surface->w, int(size.x)), high = int(size.y);
  for (const Rect& place : places) {
    const int x = int(place.min.x), y = int(place.min.y);
    const int width = std::min(wide, int(place.Max().x)) - x, height = int(place.size.y);
    if (width <= 0 || height <= 0) continue;
    pixels.resize(size_t(width) * size_t(height));
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // The window counts its rows from the top and has blue in the lowest byte.
    const int top = high - y - height;
    for (int row = std::max(0, top + height - surface->h); row < height; ++row) {
      const uint32_t* from = &pixels[size_t(row) * size_t(width)];
      auto* to = reinterpret_cast<uint32_t*>(static_cast<std::byte*>(surface->pixels) +
                                             ptrdiff_t(high - 1 - y - row) * surface->pitch) +
                 x;
      for (int i = 0; i < width; ++i) to[i] = (from[i] & 0xff00) | (from[i] >> 16 & 0xff) | (from[i] & 0xff) << 16;
    }
    shown.push_back({x, top, width, std::min(height, surface->h - top)});
  }
  if (!shown.empty()) SDL_UpdateWindowSurfaceRects(window, shown.data(), int(shown.size()));
  return {surface->w, surface->h};
}
}  // namespace engine::PlainWindow
