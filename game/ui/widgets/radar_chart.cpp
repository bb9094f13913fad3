#include "game/ui/widgets/radar_chart.h"

#include <cmath>

#include "engine/log.h"
#include "engine/machine.h"

namespace VX {
REGISTER(VX_RadarChart)

void VX_RadarChart::SetVerticesPercentage(int index, float per) {
  if (index >= 0 && size_t(index) < verticesPercentage_.size()) verticesPercentage_[size_t(index)] = per;
  else LogError("{0} has no such corner", Object()->name);
}

void VX_RadarChart::Build(Shape& shape) {
  const size_t count = verticesPercentage_.size();
  if (count < 3) return LogError("{0} needs three corners at least", Object()->name);
  const float fade = 0.5f / std::max(shape.pixels, 1.0f);  // the edge is anti-aliased over one pixel
  Color gone = color;
  gone.a = 0;
  const auto add = [&](vec2 way, float share, float outwards, const Color& its) {
    const vec2 at = way * share;
    return shape.AddCorner(at * radius_ + way * outwards, {Clamp01(at.x * 0.5f + 0.5f), Clamp01(at.y * 0.5f + 0.5f)},
                           its);
  };
  shape.Use(texture_);
  const uint32_t middle = add({0, 0}, 0, 0, color);
  for (size_t i = 0; i < count; ++i) {
    const float angle = 6.2831853f * float(i) / float(count);
    const vec2 way(std::sin(angle), std::cos(angle));
    add(way, verticesPercentage_[i], -fade, color);
    add(way, verticesPercentage_[i], fade, gone);
  }
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t a = middle + 1 + 2 * i, b = middle + 1 + 2 * uint32_t((i + 1) % count);
    shape.AddTriangle(middle, a, b);
    shape.AddTriangle(a, a + 1, b + 1);
    shape.AddTriangle(a, b + 1, b);
  }
}

// Sets how far one corner of a radar chart reaches.
ACTION(VX_RadarChartSetVerticesPercentage, Ref<GameObject> radarChartObject, int index, float percent) {
  radarChartObject->Get<VX_RadarChart>()->SetVerticesPercentage(index, percent);
}
}  // namespace VX
