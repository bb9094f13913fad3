// Draws pictures into a shape: turned, or bent round a ring and along a path.
#pragma once

#include <span>

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
class Pen {
 public:
  explicit Pen(Shape& shape) : shape_(shape) {}

  void Draw(const Ref<Sprite>& sprite, vec2 place, float scale, const Color& color = kWhite, float degrees = 0);
  // A line with the ends of a round picture.
  void Dash(const Ref<Sprite>& disc, vec2 from, vec2 to, float width, const Color& color);

  // What lies in a picture between two points, in units from its middle, is the section of a line. So lines are as
  // thick and as smooth at every size.
  struct Line {
    Ref<Sprite> sprite;
    vec2 from, to;  // the inner or left side, and the other one
    float scale = 1;
  };
  // Clockwise from the top.
  void Ring(const Line& line, vec2 middle, float radius, const Color& color = kWhite, float share = 1);
  // Begin and end count in points of the path, and may lie between two.
  void Ribbon(const Line& line, std::span<const vec2> path, const Color& color, float begin, float end);
  void Ribbon(const Line& line, std::span<const vec2> path, const Color& color = kWhite) {
    Ribbon(line, path, color, 0, float(path.size() - 1));
  }
  static vec2 PlaceOn(std::span<const vec2> path, float at);

 private:
  struct Section {
    vec2 from, to;
    float half;  // of its width
  };
  Section Use(const Line& line);
  void Use(const Ref<Sprite>& sprite);
  void AddPair(vec2 a, vec2 b, const Section& section, const Color& color, bool isFirst);
  Shape& shape_;
};
}  // namespace Live
