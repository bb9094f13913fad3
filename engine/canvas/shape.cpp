#include "engine/canvas.h"

namespace engine {
void Shape::Use(Ref<Texture> texture, bool isText, Ref<Material> material) {
  if (runs.empty() || runs.back().end) runs.emplace_back();
  runs.back() = {texture, isText, 0, material};
}
uint32_t Shape::Pack(const Color& color) {
  uint32_t packed = 0;
  for (int i = 0; i < 4; ++i) packed |= uint32_t(Clamp01(color[i]) * 255 + 0.5f) << (8 * i);
  return packed;
}
uint32_t Shape::AddCorner(vec2 place, vec2 uv, const Color& color) {
  corners.push_back({{place, 0}, uv, Pack(color), 0, {0, 0}});
  return uint32_t(corners.size() - 1);
}
void Shape::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
  if (runs.empty()) Use(nullptr);
  for (const uint32_t corner : {a, b, c}) indices.push_back(corner);  // half the time of an insert
  runs.back().end = indices.size();
}
void Shape::AddRect(const Rect& place, const Rect& uv, const Color& color) {
  const vec2 high = place.Max(), uvHigh = uv.Max();
  const auto corner = [packed = Pack(color)](float x, float y, float u, float v) {
    return Corner{{x, y, 0}, {u, v}, packed, 0, {0, 0}};
  };
  const auto a = uint32_t(corners.size());
  corners.insert(corners.end(),
                 {corner(place.min.x, place.min.y, uv.min.x, uv.min.y), corner(place.min.x, high.y, uv.min.x, uvHigh.y),
                  corner(high.x, high.y, uvHigh.x, uvHigh.y), corner(high.x, place.min.y, uvHigh.x, uv.min.y)});
  AddTriangle(a, a + 1, a + 2);
  AddTriangle(a, a + 2, a + 3);
}
void Shape::Clear() {
  corners.clear();
  indices.clear();
  runs.clear();
}
}  // namespace engine
