#include <algorithm>
#include <cmath>

#include <glm/common.hpp>

#include "engine/canvas.h"

namespace engine {
REGISTER(Image)

namespace {
struct Picture {
  Ref<Texture> texture;
  Rect pixels;
  vec4 border{0};
  float scale = 1;
  explicit Picture(const Image& image) {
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

// Puts parts of a picture into a shape, cut at the edges of a window.
struct Painter {
  Shape& shape;
  vec2 textureSize;
  Color color;
  Rect window;

  void Add(const Rect& place, const Rect& pixels) const {
    const vec2 low = glm::max(place.min, window.min), high = glm::min(place.Max(), window.Max());
    if (low.x >= high.x || low.y >= high.y) return;
    const vec2 scale = pixels.size / place.size;
    shape.AddRect({low, high - low},
                  {(pixels.min + (low - place.min) * scale) / textureSize, (high - low) * scale / textureSize}, color);
  }
};

void AddSlices(const Painter& to, const Rect& area, const Picture& picture) {
  const vec4& b = picture.border;
  vec2 scale(1 / picture.scale);
  // An axis without borders is not cut: then the ends of the other one keep their proportions.
  if (!b.x && !b.z && picture.pixels.size.x) scale = vec2(area.size.x / picture.pixels.size.x);
  if (!b.y && !b.w && picture.pixels.size.y) scale = vec2(area.size.y / picture.pixels.size.y);
  const vec2 low(b.x, b.y), high(b.z, b.w);
  // In a small rectangle the borders share the room.
  const vec2 room = area.size / glm::max((low + high) * scale, vec2(1e-3f));
  const float fit = std::min({1.0f, room.x, room.y});
  const vec2 xs[] = {area.min, area.min + low * scale * fit, area.Max() - high * scale * fit, area.Max()};
  const vec2 us[] = {picture.pixels.min, picture.pixels.min + low, picture.pixels.Max() - high, picture.pixels.Max()};
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x)
      to.Add({{xs[x].x, xs[y].y}, {xs[x + 1].x - xs[x].x, xs[y + 1].y - xs[y].y}},
             {{us[x].x, us[y].y}, {us[x + 1].x - us[x].x, us[y + 1].y - us[y].y}});
}

void AddTiles(const Painter& to, const Rect& area, const Picture& picture) {
  const vec2 size = picture.Size();
  if (size.x < 1 || size.y < 1) return;
  if (picture.texture->repeats && picture.pixels.size == to.textureSize)
    return to.Add(area, {{}, area.size * picture.scale});
  for (float y = area.min.y; y < area.Max().y; y += size.y)
    for (float x = area.min.x; x < area.Max().x; x += size.x) to.Add({{x, y}, size}, picture.pixels);
}

// Clockwise from the top, in the proportions of the rectangle.
void AddSector(const Painter& to, const Rect& area, const Rect& pixels, float share, bool isReversed) {
  constexpr float turn = 6.2831853f;
  const auto add = [&](vec2 at) {  // from -1 to 1
    if (isReversed) at.x = -at.x;
    at = at * 0.5f + 0.5f;
    return to.shape.AddCorner(area.min + area.size * at, (pixels.min + pixels.size * at) / to.textureSize, to.color);
  };
  const auto edge = [](float angle) {
    const vec2 way(std::sin(angle), std::cos(angle));
    return way / std::max(std::abs(way.x), std::abs(way.y));
  };
  const uint32_t middle = add({0, 0});
  uint32_t last = add({0, 1});
  for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
    const uint32_t next = add(edge(std::min(corner, share) * turn));
    to.shape.AddTriangle(middle, last, next);
    last = next;
    if (corner >= share) break;
  }
}
}  // namespace

vec2 Image::WantedSize(float) const { return Picture(*this).Size(); }
void Image::UseOwnSize() { Object()->size = WantedSize(); }

void Image::Build(Shape& shape) {
  const Picture picture(*this);
  Rect area = Object()->Area();
  const float share = kind == Filled ? Clamp01(fill) : 1;
  if (area.size.x <= 0 || area.size.y <= 0 || share <= 0) return;
  if (keepsShape && picture.texture && picture.pixels.size.x > 0 && picture.pixels.size.y > 0) {
    const vec2 ratio = area.size / picture.pixels.size, size = picture.pixels.size * std::min(ratio.x, ratio.y);
    area = {area.Center() - size * 0.5f, size};
  }
  shape.Use(picture.texture);
  Painter painter{shape, vec2(1), color, area};
  if (picture.texture) painter.textureSize = {picture.texture->Width(), picture.texture->Height()};
  if (kind == Filled && way == Round) return AddSector(painter, area, picture.pixels, share, isReversed);
  if (kind == Filled) {
    const int i = way == Up ? 1 : 0;
    painter.window.size[i] *= share;
    if (isReversed) painter.window.min[i] += area.size[i] * (1 - share);
  }
  if (picture.texture && kind == Tiled) return AddTiles(painter, area, picture);
  if (picture.texture && kind != Simple && picture.border != vec4(0)) return AddSlices(painter, area, picture);
  painter.Add(area, picture.pixels);
}
}  // namespace engine
