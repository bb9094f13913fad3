#include "engine/canvas/sheet.h"

#include <algorithm>

#include <glm/common.hpp>

namespace engine {
void Sheet::Begin() {
  before_.swap(looks);
  looks.clear();
  hasChanged = false;
}
void Sheet::End() {
  if (!hasChanged && looks == before_) return;
  hasChanged = true;
  Sort();

  static std::vector<Shape::Corner> corners;
  static std::vector<uint32_t> indices;
  corners.clear();
  indices.clear();
  for (Batch& batch : batches_) {
    batch.begin = indices.size();
    for (const auto& [look, run] : batch.runs) {
      // The corners of a widget are stored together, and its runs share them.
      const Shape& shape = look->placed;
      const auto [low, high] =
          std::minmax_element(&shape.indices[run->begin], &shape.indices[run->begin] + (run->end - run->begin));
      const auto shift = uint32_t(corners.size()) - *low;
      corners.insert(corners.end(), shape.corners.begin() + *low, shape.corners.begin() + *high + 1);
      for (size_t i = run->begin; i < run->end; ++i) indices.push_back(shape.indices[i] + shift);
    }
    batch.end = indices.size();
    batch.runs.clear();
  }
  buffer_.Write(corners, indices);
}

static bool Overlap(const Rect& a, const Rect& b) {
  constexpr float slack = 0.01f;  // tolerance, because neighbours may touch each other
  return a.min.x + slack < b.Max().x && b.min.x + slack < a.Max().x && a.min.y + slack < b.Max().y &&
         b.min.y + slack < a.Max().y;
}

// A run can be added to an earlier batch if nothing that was drawn since then overlaps it.
void Sheet::Sort() {
  size_t used = 0;
  const auto isPlain = [](const WidgetLook::Run& run) { return !run.texture && !run.isText && !run.material; };
  // Large areas of plain color are drawn without a texture, which takes a software renderer a third of the time.
  const auto isBroad = [&](const WidgetLook::Run& run) {
    constexpr float broad = 150000;  // square units
    return isPlain(run) && run.bounds.size.x * run.bounds.size.y > broad;
  };
  const auto isLike = [&](const Batch& batch, const WidgetLook::Run& run) {
    if (batch.isPlain) return isPlain(run);
    if (isBroad(run)) return false;
    // Plain color needs no texture, so it fits into any batch.
    const bool isAny = !run.isText && !batch.isText && !run.material && (!run.texture || !batch.texture);
    return batch.isText == run.isText && batch.material == run.material && (isAny || batch.texture == run.texture);
  };
  const auto hides = [](const Batch& batch, const Rect& bounds) {
    return Overlap(batch.bounds, bounds) && std::any_of(batch.runs.begin(), batch.runs.end(), [&](const auto& r) {
             return Overlap(r.second->bounds, bounds);
           });
  };
  for (const WidgetLook* look : looks)
    for (const WidgetLook::Run& run : look->runs) {
      size_t at = 0;
      for (size_t i = used; i > 0; --i) {
        if (isLike(batches_[i - 1], run)) at = i;
        // Plain color moves as far back as possible, so that it does not separate the pictures on top of it.
        if ((at && run.texture) || hides(batches_[i - 1], run.bounds)) break;
      }
      if (!at) {
        if (used == batches_.size()) batches_.emplace_back();
        at = ++used;
        batches_[at - 1].texture = nullptr;
        batches_[at - 1].material = run.material;
        batches_[at - 1].isText = run.isText;
        batches_[at - 1].isPlain = isBroad(run);
        batches_[at - 1].bounds = run.bounds;
      }
      Batch& batch = batches_[at - 1];
      if (run.texture) batch.texture = run.texture;
      const vec2 low = glm::min(batch.bounds.min, run.bounds.min),
                 high = glm::max(batch.bounds.Max(), run.bounds.Max());
      batch.bounds = {low, high - low};
      batch.runs.emplace_back(look, &run);
    }
  batches_.resize(used);
}

void Sheet::Draw(const mat4& toWorld, bool hasDepth) const {
  for (const Batch& batch : batches_) {
    ShapeRun run{.begin = batch.begin, .end = batch.end};
    run.texture = batch.texture.Get();
    run.isText = batch.isText;
    run.material = batch.material.Get();
    run.toWorld = &toWorld;
    run.hasDepth = hasDepth;
    DrawShapes(buffer_, run);
  }
}
}  // namespace engine
