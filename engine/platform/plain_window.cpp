#include "engine/platform/plain_window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <algorithm>

namespace engine::PlainWindow {
bool CanShow(SDL_Window* window) {
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  const SDL_Surface* surface = SDL_GetWindowSurface(window);
  return surface &&
         (surface->format->format == SDL_PIXELFORMAT_RGB888 || surface->format->format == SDL_PIXELFORMAT_ARGB8888);
}

// The window has blue in the lowest byte, the picture red.
static uint32_t ToWindow(uint32_t pixel) { return (pixel & 0xff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16; }

vec2 Show(SDL_Window* window, const vec2& size, const std::vector<Rect>& changes) {
  static std::vector<uint32_t> pixels;
  SDL_Surface* surface = SDL_GetWindowSurface(window);
  if (!surface) return size;  // the window is closing
  std::vector<SDL_Rect> shown;
  for (const Rect& place : changes) {
    const int left = int(place.min.x), right = std::min(surface->w, int(place.Max().x)), width = right - left;
    // The window counts its rows from the top.
    const int high = int(size.y), top = high - int(place.Max().y);
    const int bottom = std::min(surface->h, high - int(place.min.y));
    if (width <= 0 || bottom <= top) continue;
    constexpr int atOnce = 64;  // rows
    pixels.resize(size_t(width) * atOnce);
    for (int to = bottom; to > top; to -= atOnce) {
      const int rows = std::min(atOnce, to - top);
      glReadPixels(left, high - to, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
      for (int row = 0; row < rows; ++row) {
        auto* const line = static_cast<std::byte*>(surface->pixels) + ptrdiff_t(to - 1 - row) * surface->pitch;
        const uint32_t* const from = &pixels[size_t(row) * size_t(width)];
        std::transform(from, from + width, reinterpret_cast<uint32_t*>(line) + left, ToWindow);
      }
    }
    shown.push_back({left, top, width, bottom - top});
  }
  if (!shown.empty()) SDL_UpdateWindowSurfaceRects(window, shown.data(), int(shown.size()));
  return {surface->w, surface->h};
}
}  // namespace engine::PlainWindow
