// Draws sprites into a shape: rotated, bent to a ring, or bent along a path.
#pragma once

#include <span>

#include "engine/widget.h"
#include "game/framework/words.h"

namespace Live {
class Pen {
 public:
  explicit Pen(Shape& shape) : shape_(shape) {}

  void Draw(const Ref<Sprite>& sprite, vec2 place, float scale, const Color& color = kWhite, float degrees = 0);
  // A line whose ends are the halves of a round sprite.
  void Dash(const Ref<Sprite>& disc, vec2 from, vec2 to, float width, const Color& color);

  // The cross section of a line comes from a sprite: it lies between two points, in units from the sprite's centre. So
  // lines keep their width and smooth edges at every size.
  struct Line {
    Ref<Sprite> sprite;
    vec2 from, to;  // the inner or left side, and the outer or right one
    float scale = 1;
  };
  // `share` of the ring is drawn, clockwise from the top.
  void Ring(const Line& line, vec2 middle, float radius, const Color& color = kWhite, float share = 1);
  // `begin` and `end` are positions on the path, counted in points.
  void Ribbon(const Line& line, std::span<const vec2> path, const Color& color, float begin, float end);
  void Ribbon(const Line& line, std::span<const vec2> path, const Color& color = kWhite) {
    Ribbon(line, path, color, 0, float(path.size() - 1));
  }
  static vec2 PlaceOn(std::span<const vec2> path, float at);

 private:
  struct Section {
    vec2 from, to;
    float half;  // half of the width
  };
  Section Use(const Line& line);
  void Use(const Ref<Sprite>& sprite);
  void AddPair(vec2 a, vec2 b, const Section& section, const Color& color, bool isFirst);
  Shape& shape_;
};
}  // namespace Live
