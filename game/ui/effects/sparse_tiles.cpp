// A tiled picture that is empty but for some parts. Only those are drawn: the empty space would take
// as long as everything below it.
#include "engine/image.h"

namespace Ui {
using namespace engine;

class SparseTiles : public Image {
  FIELDS_OF(SparseTiles, Image, parts)

 public:
  std::vector<vec4> parts;  // left, top, width and height, in units of the picture

  void Build(Shape& shape) override {
    if (!sprite || !sprite->texture) return;
    const float scale = sprite->scale;
    const vec2 tile = sprite->pixels.size / scale, texture(sprite->texture->Width(), sprite->texture->Height());
    const Rect area = Object()->Area();
    shape.Use(sprite->texture);
    for (float y = area.min.y; y < area.Max().y; y += tile.y)
      for (float x = area.min.x; x < area.Max().x; x += tile.x)
        for (const vec4& part : parts) {
          const vec2 place(part.x, tile.y - part.y - part.w), size(part.z, part.w);
          shape.AddRect({vec2(x, y) + place, size},
                        {(sprite->pixels.min + place * scale) / texture, size * scale / texture}, color);
        }
  }
};
REGISTER(SparseTiles)
}  // namespace Ui
