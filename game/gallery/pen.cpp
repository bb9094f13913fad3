/*
 * Every picture ends up as textured triangles in the one shape that the pen was made with. Draw
 * adds a single rectangle, while Ring and Ribbon lay a strip of corner pairs along a circle or a
 * path. Both strips first turn their line into a section, the two texture points and half the
 * width, and then hand pair after pair to AddPair.
 */
#include "game/gallery/pen.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace Gallery {
void Pen::Use(const Ref<Sprite>& sprite) {
  // A run goes on as long as the texture stays the same, so pictures from one texture drawn in a
  // row share it.
  if (shape_.runs.empty() || shape_.runs.back().texture != sprite->texture) shape_.Use(sprite->texture);
}

void Pen::Draw(const Ref<Sprite>& sprite, vec2 place, float scale, const Color& color, float degrees) {
  Use(sprite);
  const vec2 whole(sprite->texture->Width(), sprite->texture->Height());
  // Pixels over the sprite's scale are units: 128 pixels at a sprite scale of 1, drawn at 0.9,
  // reach 57.6 to each side.
  const vec2 half = sprite->pixels.size / sprite->scale * scale * 0.5f;
  const float angle = glm::radians(degrees);
  const vec2 right = vec2(std::cos(angle), std::sin(angle)) * half.x,
             up = vec2(-std::sin(angle), std::cos(angle)) * half.y;
  const vec2 low = sprite->pixels.min / whole, high = sprite->pixels.Max() / whole;
  const uint32_t a = shape_.AddCorner(place - right - up, low, color);
  shape_.AddCorner(place - right + up, {low.x, high.y}, color);
  shape_.AddCorner(place + right + up, high, color);
  shape_.AddCorner(place + right - up, {high.x, low.y}, color);
  shape_.AddTriangle(a, a + 1, a + 2);
  shape_.AddTriangle(a, a + 2, a + 3);
}

Pen::Section Pen::Use(const Line& line) {
  Use(line.sprite);
  const Sprite& sprite = *line.sprite;
  const vec2 whole(sprite.texture->Width(), sprite.texture->Height()), middle = sprite.pixels.Center();
  // Points 20 units apart at a scale of 0.78 give a half width of 7.8.
  return {(middle + line.from * sprite.scale) / whole, (middle + line.to * sprite.scale) / whole,
          glm::distance(line.from, line.to) * line.scale / 2};
}

void Pen::AddPair(vec2 a, vec2 b, const Section& section, const Color& color, bool isFirst) {
  const uint32_t i = shape_.AddCorner(a, section.from, color);
  shape_.AddCorner(b, section.to, color);
  if (isFirst) return;
  // Joins this pair to the one before by index, so no other corners may be added between the pairs
  // of a strip.
  shape_.AddTriangle(i - 2, i - 1, i + 1);
  shape_.AddTriangle(i - 2, i + 1, i);
}

void Pen::Ring(const Line& line, vec2 middle, float radius, const Color& color, float share) {
  constexpr int kWhole = 64;
  const Section section = Use(line);
  const int pieces = std::max(1, Ceil(share * kWhole));
  for (int i = 0; i <= pieces; ++i) {
    // The last angle is cut to the share: 0.3 needs 20 pieces, and the twentieth ends at 0.3
    // instead of 20/64.
    const float angle = std::min(float(i) / kWhole, share) * 6.2831853f;
    const vec2 way(std::sin(angle), std::cos(angle));
    AddPair(middle + way * std::max(radius - section.half, 0.0f), middle + way * (radius + section.half), section,
            color, i == 0);
  }
}

void Pen::Ribbon(const Line& line, std::span<const vec2> path, const Color& color) {
  const Section section = Use(line);
  bool isFirst = true;
  for (size_t i = 0; i < path.size(); ++i) {
    // The direction at a point runs from the neighbor before to the one behind, which splits the
    // bend between them. The ends use themselves for the neighbor they lack.
    const vec2 along = path[std::min(i + 1, path.size() - 1)] - path[i ? i - 1 : 0];
    const float length = glm::length(along);
    // Without a direction there is no side to go to, and the length is divided by below. A path of
    // one point therefore draws nothing.
    if (length < 1e-3f) continue;
    const vec2 left = vec2(-along.y, along.x) / length * section.half;
    AddPair(path[i] + left, path[i] - left, section, color, isFirst);
    isFirst = false;
  }
}
}  // namespace Gallery
