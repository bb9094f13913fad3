#include <SDL2/SDL_image.h>

#include <algorithm>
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

// Converts only some rows at a time, so that a large picture is not in memory twice.
static SDL_Surface* ConvertRows(SDL_Surface& from, int first, int count) {
  auto* const pixels = static_cast<uint8_t*>(from.pixels) + first * from.pitch;
  SDL_Surface* const rows = SDL_CreateRGBSurfaceWithFormatFrom(pixels, from.w, count, from.format->BitsPerPixel,
                                                               from.pitch, from.format->format);
  if (!rows) return nullptr;
  if (from.format->palette) SDL_SetSurfacePalette(rows, from.format->palette);
  if (Uint32 clear = 0; SDL_HasColorKey(&from) && !SDL_GetColorKey(&from, &clear))
    SDL_SetColorKey(rows, SDL_TRUE, clear);
  SDL_Surface* const rgba = SDL_ConvertSurfaceFormat(rows, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(rows);
  return rgba;
}
static void MultiplyByAlpha(std::span<uint8_t> rgba8) {
  for (size_t i = 0; i < rgba8.size(); i += 4) {
    const unsigned alpha = rgba8[i + 3];
    if (alpha == 255) continue;
    for (size_t c = i; c < i + 3; ++c) rgba8[c] = uint8_t((rgba8[c] * alpha + 127) / 255);
  }
}
// The mean of four pixels, like in AddLevels.
static void Halve(const uint8_t* from, int pitch, std::span<uint8_t> to) {
  for (size_t i = 0; i < to.size(); ++i) {
    const uint8_t* const p = from + i / 4 * 8 + i % 4;
    to[i] = uint8_t((p[0] + p[4] + p[pitch] + p[pitch + 4] + 2) / 4);
  }
}

Decoded DecodePicture(std::span<const std::byte> file, bool isHalf) {
  if (!SizeOfPicture(file).x) return {};
  SDL_Surface* const read = IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1);
  if (!read) return SDL_TLSCleanup(), Decoded();  // frees SDL's error text of this worker thread
  const int height = read->h, step = isHalf && height % 2 == 0 && read->w > 1 ? 2 : 1;  // rows that become one
  Decoded picture{read->w / step, height / step, read->format->palette != nullptr, {}};
  picture.rgba8.reserve(BytesOf(picture.width, picture.height, LevelsOf(picture.width, picture.height), Pixels::Rgba8));
  const size_t row = size_t(picture.width) * 4;
  picture.rgba8.resize(row * size_t(picture.height));
  constexpr int atOnce = 64;
  for (int first = 0; first < height; first += atOnce) {
    const int count = std::min(atOnce, height - first);
    SDL_Surface* const rows = ConvertRows(*read, first, count);
    if (!rows) {
      picture = {};
      break;
    }
    for (int y = 0; y < count; ++y)
      MultiplyByAlpha({static_cast<uint8_t*>(rows->pixels) + y * rows->pitch, size_t(rows->w) * 4});
    for (int y = 0; y < count; y += step) {
      const uint8_t* const from = static_cast<const uint8_t*>(rows->pixels) + y * rows->pitch;
      auto* const to = reinterpret_cast<uint8_t*>(&picture.rgba8[row * size_t((height - 1 - first - y) / step)]);
      if (step == 1) std::memcpy(to, from, row);
      else Halve(from, rows->pitch, {to, row});
    }
    SDL_FreeSurface(rows);
  }
  SDL_FreeSurface(read);
  return picture;
}
}  // namespace engine
