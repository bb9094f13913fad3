#include <algorithm>
#include <cmath>

#include <glm/common.hpp>

#include "engine/canvas.h"

namespace engine {
REGISTER(Image)

namespace {
struct ImageSource {
  Ref<Texture> texture;
  Rect pixels;
  vec4 border{0};
  float scale = 1;
  explicit ImageSource(const Image& image) {
    const Ref<Sprite> sprite = image.standIn ? image.standIn : image.sprite;
    if (sprite && sprite->texture) {
      texture = sprite->texture;
      pixels = sprite->pixels;
      border = sprite->border;
      scale = sprite->scale > 0 ? sprite->scale : 1;
    } else if (image.texture) {
      texture = image.texture;
      pixels.size = {texture->Width(), texture->Height()};
    }
  }
  vec2 Size() const { return pixels.size / scale; }
};

// Adds parts of a picture to a shape, clipped to a rectangle.
struct ClippedShape {
  Shape& shape;
  vec2 textureSize;
  Color color;
  Rect window;
  float radius = 0;

  void Add(const Rect& place, const Rect& pixels) const {
    const Rect seen = place.Common(window);
    if (seen.size.x <= 0 || seen.size.y <= 0) return;
    const vec2 scale = pixels.size / place.size;
    const Rect uv{(pixels.min + (seen.min - place.min) * scale) / textureSize, seen.size * scale / textureSize};
    if (radius > 0) shape.AddRound(seen, uv, color, radius);
    else shape.AddRect(seen, uv, color);
  }
};

// Fills an area with copies of a picture.
void AddTiles(const ClippedShape& to, const Rect& area, const Rect& pixels, vec2 size) {
  if (size.x < 1 || size.y < 1) return;
  ClippedShape part = to;
  part.window = area.Common(to.window);
  for (float y = area.min.y; y < area.Max().y; y += size.y)
    for (float x = area.min.x; x < area.Max().x; x += size.x) part.Add({{x, y}, size}, pixels);
}

void AddSlices(const ClippedShape& to, const Rect& area, const ImageSource& picture, bool isTiled, bool isHollow) {
  const vec4& b = picture.border;
  vec2 scale(1 / picture.scale);
  // An axis without borders is scaled as a whole, and the borders of the other axis keep their proportions.
  if (!isTiled && !b.x && !b.z && picture.pixels.size.x) scale = vec2(area.size.x / picture.pixels.size.x);
  if (!isTiled && !b.y && !b.w && picture.pixels.size.y) scale = vec2(area.size.y / picture.pixels.size.y);
  const vec2 low(b.x, b.y), high(b.z, b.w);
  // If the rectangle is smaller than the borders, they shrink.
  const vec2 room = area.size / glm::max((low + high) * scale, vec2(1e-3f));
  const float fit = std::min({1.0f, room.x, room.y});
  const vec2 xs[] = {area.min, area.min + low * scale * fit, area.Max() - high * scale * fit, area.Max()};
  const vec2 us[] = {picture.pixels.min, picture.pixels.min + low, picture.pixels.Max() - high, picture.pixels.Max()};
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x) {
      if (isHollow && x == 1 && y == 1) continue;
      const Rect place{{xs[x].x, xs[y].y}, {xs[x + 1].x - xs[x].x, xs[y + 1].y - xs[y].y}};
      const Rect pixels{{us[x].x, us[y].y}, {us[x + 1].x - us[x].x, us[y + 1].y - us[y].y}};
      vec2 size = place.size;
      if (isTiled && x == 1 && pixels.size.x > 0) size.x = pixels.size.x / picture.scale;
      if (isTiled && y == 1 && pixels.size.y > 0) size.y = pixels.size.y / picture.scale;
      if (size == place.size) to.Add(place, pixels);
      else AddTiles(to, place, pixels, size);
    }
}

// Adds a pie. Its angles are stretched with the rectangle.
void AddSector(const ClippedShape& to, const Rect& area, const Rect& pixels, const Image& image) {
  constexpr float quarter = 1.5707963f;
  const int quarters = image.way == Image::Round ? 4 : image.way == Image::HalfRound ? 2 : 1;
  const auto side = [](int number) {
    return vec2(std::sin(float(number) * quarter), std::cos(float(number) * quarter));
  };
  vec2 middle(0.5f);
  if (quarters < 4) middle += side(image.origin) * 0.5f;
  if (quarters < 2) middle += side(image.origin + 1) * 0.5f;
  const float first = float(image.origin + (quarters == 4 ? 0 : quarters == 2 ? 1 : 2)) * quarter;

  const auto add = [&](vec2 at) {  // `at`: from 0, 0 to 1, 1 in the rectangle
    return to.shape.AddCorner(area.min + area.size * at, (pixels.min + pixels.size * at) / to.textureSize, to.color);
  };
  const auto addEdge = [&](float turned) {  // `turned`: in quarters of a full turn
    const float angle = first + (image.isReversed ? float(quarters) - turned : turned) * quarter;
    const vec2 way(std::sin(angle), std::cos(angle));
    const vec2 room(way.x > 0 ? 1 - middle.x : middle.x, way.y > 0 ? 1 - middle.y : middle.y);
    return add(middle + way / std::max(std::abs(way.x), std::abs(way.y)) * room);
  };
  const float end = Clamp01(image.fill) * float(quarters);
  const uint32_t center = add(middle);
  uint32_t last = addEdge(0);
  for (float at = 0; at < end;) {
    at = std::min(end, std::floor(at + 0.5f) + 0.5f);  // continues to the next corner
    const uint32_t next = addEdge(at);
    to.shape.AddTriangle(center, last, next);
    last = next;
  }
}
}  // namespace

vec2 Image::WantedSize(float width) const {
  const vec2 size = ImageSource(*this).Size();
  const bool isLimited = width < 1e9f;
  return keepsShape && isLimited && size.x > 0 ? size * (width / size.x) : size;
}
void Image::UseOwnSize() {
  Object()->anchorMax = Object()->anchorMin;
  Object()->size = WantedSize();
}

void Image::Build(Shape& shape) {
  const ImageSource picture(*this);
  const Rect whole = Object()->Area();
  Rect area = whole;
  const float share = kind == Filled ? Clamp01(fill) : 1;
  if (area.size.x <= 0 || area.size.y <= 0 || share <= 0) return;
  if (keepsShape && picture.texture && picture.pixels.size.x > 0 && picture.pixels.size.y > 0) {
    const vec2 ratio = area.size / picture.pixels.size;
    const vec2 size = picture.pixels.size * (coversAll ? std::max(ratio.x, ratio.y) : std::min(ratio.x, ratio.y));
    area = {area.min + (area.size - size) * Object()->pivot, size};
  }
  shape.Use(picture.texture);
  ClippedShape clipped{shape, vec2(1), color, coversAll ? whole : area};
  if (picture.texture) clipped.textureSize = {picture.texture->Width(), picture.texture->Height()};
  if (kind == Filled && way >= Round) return AddSector(clipped, area, picture.pixels, *this);
  if (kind == Filled) {
    const int i = way == Up ? 1 : 0;
    clipped.window.size[i] *= share;
    if (isReversed) clipped.window.min[i] += area.size[i] * (1 - share);
  }
  if (picture.texture && kind != Simple && picture.border != vec4(0))
    return AddSlices(clipped, area, picture, kind == Tiled, isHollow);
  if (picture.texture && kind == Tiled) {
    if (!picture.texture->repeats || picture.pixels.size != clipped.textureSize)
      return AddTiles(clipped, area, picture.pixels, picture.Size());
    return clipped.Add(area, {{}, area.size * picture.scale});
  }
  clipped.radius = radius;
  clipped.Add(area, picture.pixels);
}
}  // namespace engine
