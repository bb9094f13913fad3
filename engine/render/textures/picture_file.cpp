#include <SDL2/SDL_image.h>

#include <cstring>

#include "engine/render/textures/texture.h"

namespace engine {
// Checks the size that the file claims before memory is allocated for it, and that a PNG file has its end: its decoder
// is not told when there are no more bytes, and would read for ever.
glm::ivec2 SizeOfPicture(std::span<const std::byte> file) {
  const auto at = [&](size_t i) { return i < file.size() ? uint32_t(file[i]) : 0; };
  const auto checked = [](uint32_t width, uint32_t height) {
    const bool fits = width && height && width <= 8192 && height <= 8192;
    return fits ? glm::ivec2(width, height) : glm::ivec2(0);
  };
  const auto two = [&](size_t i) { return at(i) << 8 | at(i + 1); };
  const auto four = [&](size_t i) { return two(i) << 16 | two(i + 2); };
  if (four(0) == 0x89504e47) {  // PNG
    constexpr uint32_t end = 0x49454e44;
    for (uint64_t chunk = 8; chunk + 12 <= file.size(); chunk += 12 + uint64_t(four(size_t(chunk))))
      if (four(size_t(chunk) + 4) == end) return checked(four(16), four(20));
    return {};
  }
  if (two(0) != 0xffd8) return {};
  for (size_t i = 2; i + 9 < file.size() && at(i) == 0xff; i += 2 + two(i + 2)) {  // the segments of a JPEG file
    const uint32_t part = at(i + 1);
    if (part >= 0xc0 && part <= 0xcf && part != 0xc4 && part != 0xc8 && part != 0xcc)
      return checked(two(i + 7), two(i + 5));
  }
  return {};
}

Decoded DecodePicture(std::span<const std::byte> file) {
  if (!SizeOfPicture(file).x) return {};
  SDL_Surface* read = IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1);
  const bool hasPalette = read && read->format->palette;
  SDL_Surface* rgba = read;
  if (read && read->format->format != SDL_PIXELFORMAT_RGBA32) {
    rgba = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(read);
  }
  if (!rgba) return SDL_TLSCleanup(), Decoded();  // frees SDL's error text of this worker thread
  Decoded picture{rgba->w, rgba->h, hasPalette, {}};
  picture.rgba8.reserve(BytesOf(rgba->w, rgba->h, LevelsOf(rgba->w, rgba->h), Pixels::Rgba8));  // for AddLevels
  picture.rgba8.resize(size_t(rgba->w) * size_t(rgba->h) * 4);
  const size_t row = size_t(rgba->w) * 4;
  for (int y = 0; y < rgba->h; ++y) {
    auto* to = reinterpret_cast<uint8_t*>(&picture.rgba8[row * size_t(rgba->h - 1 - y)]);
    std::memcpy(to, static_cast<const uint8_t*>(rgba->pixels) + y * rgba->pitch, row);
    for (size_t i = 0; i < row; i += 4) {
      const unsigned alpha = to[i + 3];
      if (alpha == 255) continue;
      for (size_t c = i; c < i + 3; ++c) to[c] = uint8_t((to[c] * alpha + 127) / 255);
    }
  }
  SDL_FreeSurface(rgba);
  return picture;
}
}  // namespace engine
