// Draws pictures into a shape: turned, or bent round a ring and along a path.
#pragma once

#include <span>

#include "engine/canvas.h"

namespace Gallery {
using namespace engine;

class Pen {
 public:
  explicit Pen(Shape& shape) : shape_(shape) {}

  void Draw(const Ref<Sprite>& sprite, vec2 place, float scale, const Color& color = kWhite, float degrees = 0);

  // What lies in a picture between two points, in units from its middle, is the section of a line. So lines are as
  // thick and as smooth at every size.
  struct Line {
    Ref<Sprite> sprite;
    vec2 from, to;  // the inner or left side, and the other one
    float scale = 1;
  };
  // Clockwise from the top.
  void Ring(const Line& line, vec2 middle, float radius, const Color& color = kWhite, float share = 1);
  void Ribbon(const Line& line, std::span<const vec2> path, const Color& color = kWhite);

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
}  // namespace Gallery
