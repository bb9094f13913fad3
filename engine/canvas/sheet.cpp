#include "engine/canvas/sheet.h"

#include <algorithm>
#include <array>
#include <bit>
#include <utility>

#include <glm/common.hpp>

#include "engine/core/extent.h"
#include "engine/frame.h"
#include "engine/render/draw.h"
#include "engine/render/textures/texture.h"

namespace engine {
// All canvases share the textures, because each one is drawn completely before the next one begins.
static auto& Textures() {
  static auto& textures = *new std::vector<Own<Texture>>;
  return textures;
}
static Ref<Texture> TextureOf(size_t surface) {
  if (Textures().size() < surface) Textures().resize(surface);
  Own<Texture>& texture = Textures()[surface - 1];
  const vec2 size = ScreenSize();
  if (!texture || vec2(texture->Width(), texture->Height()) != size)
    texture = Texture::Target(int(size.x), int(size.y), Pixels::Rgba8, 0);
  return texture;
}

void Sheet::FreeTextures() {
  constexpr int64_t patience = 300;  // frames
  for (const Own<Texture>& texture : Textures())
    if (texture) TextureOnGpu::FreeUnused(*texture, patience);
}

void Sheet::Begin() {
  before_.swap(widgets);
  widgets.clear();
  fadingBefore_.swap(fading);
  fading.clear();
  hasChanged = false;
}
void Sheet::End() {
  if (!hasChanged && widgets == before_ && fading == fadingBefore_) return;
  hasChanged = true;
  FillSurfaces();

  std::vector<Shape::Corner>& corners = buffer_.corners;
  std::vector<uint32_t>& indices = buffer_.indices;
  corners.clear();
  indices.clear();
  for (Surface& surface : surfaces_) {
    Sort(surface);
    for (Batch& batch : surface.Used()) {
      batch.begin = indices.size();
      for (const auto& [widget, run] : batch.runs) {
        const Shape& shape = widget->placed;
        const auto shift = uint32_t(corners.size() - run->firstCorner);
        const std::span its = std::span(shape.corners).subspan(run->firstCorner, run->endOfCorners - run->firstCorner);
        corners.insert(corners.end(), its.begin(), its.end());
        const size_t first = indices.size();
        const auto from = shape.indices.begin();
        indices.insert(indices.end(), from + ptrdiff_t(run->begin), from + ptrdiff_t(run->end));
        for (size_t i = first; i < indices.size(); ++i) indices[i] += shift;
      }
      batch.end = indices.size();
      batch.runs.clear();
    }
  }
  buffer_.Write();
}

static constexpr float kSlack = 0.01f;  // neighbours may touch each other

static Rect BoundsOf(const std::vector<DrawnWidget*>& widgets, const FadingGroup& group) {
  Extent<vec2> extent;
  for (size_t i = group.begin; i < group.end; ++i)
    for (const DrawnWidget::Run& run : widgets[i]->runs) {
      extent.Add(run.bounds.min);
      extent.Add(run.bounds.Max());
    }
  return ToRect(extent);
}

// The parts of a group's bounds in which it draws anything, as lower left and upper right corners. A frame around the
// screen leaves most of them empty.
static std::vector<std::pair<vec2, vec2>> FilledParts(const std::vector<DrawnWidget*>& widgets,
                                                      const FadingGroup& group, const Rect& bounds) {
  constexpr float cell = 40;
  constexpr int most = 32;
  const auto count = [](float size) { return Clamp(int(size / cell), 1, most); };
  const int columns = count(bounds.size.x), rows = count(bounds.size.y);
  const vec2 size = bounds.size / vec2(float(columns), float(rows));
  std::array<uint32_t, most + 1> filled{};  // a bit for each column
  const auto find = [&](vec2 place) {
    const vec2 at = (place - bounds.min) / glm::max(size, vec2(0.001f));
    return std::pair(Clamp(int(at.x), 0, columns - 1), Clamp(int(at.y), 0, rows - 1));
  };
  for (size_t i = group.begin; i < group.end; ++i) {
    const Shape& shape = widgets[i]->placed;
    for (size_t k = 0; k + 2 < shape.indices.size(); k += 3) {
      const vec2 a(shape.corners[shape.indices[k]].position), b(shape.corners[shape.indices[k + 1]].position),
          c(shape.corners[shape.indices[k + 2]].position);
      const auto [left, low] = find(glm::min(glm::min(a, b), c));
      const auto [right, high] = find(glm::max(glm::max(a, b), c));
      for (int row = low; row <= high; ++row) filled[size_t(row)] |= (~0u >> (31 - right + left)) << left;
    }
  }
  const auto corner = [&](int column, int row) { return bounds.min + size * vec2(column, row); };
  std::vector<std::pair<vec2, vec2>> parts;
  for (int row = 0, next = 0; row < rows; row = next) {
    while (next < rows && filled[size_t(next)] == filled[size_t(row)]) ++next;
    for (int left = 0; left < columns; ++left) {
      const int length = std::countr_one(filled[size_t(row)] >> left);
      if (length) parts.emplace_back(corner(left, row), corner(left + length, next));
      left += length;
    }
  }
  return parts;
}

size_t Sheet::SurfaceFor(size_t level, const Rect& bounds) {
  const auto isFree = [&](const Surface& surface) {
    return !surface.level || (surface.level == level && std::ranges::none_of(surface.taken, [&](const Rect& r) {
                                return r.Overlaps(bounds, kSlack);
                              }));
  };
  const auto found = std::find_if(surfaces_.begin() + 1, surfaces_.end(), isFree);
  const auto number = size_t(found - surfaces_.begin());
  if (found == surfaces_.end()) surfaces_.emplace_back();
  surfaces_[number].level = level;
  surfaces_[number].taken.push_back(bounds);
  return number;
}

// Each widget goes to the surface of the innermost group around it, and the picture of a group to where the group is.
void Sheet::FillSurfaces() {
  if (surfaces_.empty()) surfaces_.emplace_back();
  for (Surface& surface : surfaces_) {
    surface.level = 0;
    surface.taken.clear();
    surface.widgets.clear();
  }
  groups_.assign(fading.size(), {});
  surfaceOf_.assign(1, 0);
  open_.assign(1, 0);
  for (size_t i = 0, next = 0; i < widgets.size(); ++i) {
    while (open_.back() && fading[open_.back() - 1].end <= i) open_.pop_back();
    for (; next < fading.size() && fading[next].begin == i; ++next) {
      const FadingGroup& group = fading[next];
      DrawnWidget& picture = groups_[next];
      const Rect bounds = BoundsOf(widgets, group);
      open_.push_back(next + 1);
      if (bounds.size.x < 0) {  // nothing of it is on the screen
        surfaceOf_.push_back(0);
        continue;
      }
      surfaceOf_.push_back(SurfaceFor(surfaces_[surfaceOf_[group.around]].level + 1, bounds));
      const uint32_t color = Shape::Pack({1, 1, 1, group.alpha});
      Shape& shape = picture.placed;
      for (const auto& [low, high] : FilledParts(widgets, group, bounds)) {
        const auto first = uint32_t(shape.corners.size());
        for (const vec2 at : {vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)}) {
          const vec2 place = glm::mix(low, high, at);
          const vec2 uv = (vec2(pixels) + place * pixels.z) / ScreenSize();
          shape.corners.push_back({.position = vec3(place, 0), .uv = uv, .color = color});
        }
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) shape.indices.push_back(first + corner);
      }
      picture.runs.push_back({.texture = TextureOf(surfaceOf_.back()),
                              .end = shape.indices.size(),
                              .endOfCorners = shape.corners.size(),
                              .bounds = bounds});
      surfaces_[surfaceOf_[group.around]].widgets.push_back(&picture);
    }
    surfaces_[surfaceOf_[open_.back()]].widgets.push_back(widgets[i]);
  }
}

// A run can be added to an earlier batch if nothing that was drawn since then overlaps it.
void Sheet::Sort(Surface& surface) {
  std::vector<Batch>& batches = surface.batches;
  size_t& used = surface.used = 0;
  const auto isPlain = [](const DrawnWidget::Run& run) { return !run.texture && !run.isText && !run.material; };
  // Large areas of plain color are drawn without a texture, which takes a third of the time.
  const auto isBroad = [&](const DrawnWidget::Run& run) {
    constexpr float broad = 150000;  // square units
    return isPlain(run) && run.bounds.size.x * run.bounds.size.y > broad;
  };
  const auto isLike = [&](const Batch& batch, const DrawnWidget::Run& run) {
    if (batch.isPlain) return isPlain(run);
    if (isBroad(run)) return false;
    // Plain color needs no texture, so it fits into any batch.
    const bool isAny = !run.isText && !batch.isText && !run.material && (!run.texture || !batch.texture);
    return batch.isText == run.isText && batch.material == run.material && (isAny || batch.texture == run.texture);
  };
  const auto hides = [](const Batch& batch, const Rect& bounds) {
    return batch.bounds.Overlaps(bounds, kSlack) &&
           std::any_of(batch.runs.begin(), batch.runs.end(),
                       [&](const auto& r) { return r.second->bounds.Overlaps(bounds, kSlack); });
  };
  for (const DrawnWidget* widget : surface.widgets)
    for (const DrawnWidget::Run& run : widget->runs) {
      size_t at = 0;
      for (size_t i = used; i > 0; --i) {
        if (isLike(batches[i - 1], run)) at = i;
        // Plain color moves as far back as possible, so that it does not separate the pictures on top of it.
        if ((at && run.texture) || hides(batches[i - 1], run.bounds)) break;
      }
      if (!at) {
        if (used == batches.size()) batches.emplace_back();
        at = ++used;
        batches[at - 1].texture = nullptr;
        batches[at - 1].material = run.material;
        batches[at - 1].isText = run.isText;
        batches[at - 1].isPlain = isBroad(run);
        batches[at - 1].bounds = run.bounds;
      }
      Batch& batch = batches[at - 1];
      if (run.texture) batch.texture = run.texture;
      batch.bounds = batch.bounds.Around(run.bounds);
      batch.runs.emplace_back(widget, &run);
    }
}

size_t Sheet::BatchCount() const {
  size_t count = 0;
  for (const Surface& surface : surfaces_) count += surface.used;
  return count;
}

void Sheet::Draw(const mat4& toWorld, bool hasDepth) const {
  const Texture* const target = Drawing::Target();
  size_t level = 0;
  for (const Surface& surface : surfaces_) level = std::max(level, surface.level);
  for (; level > 0; --level)
    for (size_t i = 1; i < surfaces_.size(); ++i) {
      if (surfaces_[i].level != level) continue;
      Drawing::SetTarget(TextureOf(i).Get());
      Drawing::Clear(Camera::DepthAndColor, kClear);
      Draw(surfaces_[i], buffer_, toWorld, hasDepth);
    }
  Drawing::SetTarget(target);
  if (!surfaces_.empty()) Draw(surfaces_[0], buffer_, toWorld, hasDepth);
}
void Sheet::Draw(const Surface& surface, const ShapeBuffer& buffer, const mat4& toWorld, bool hasDepth) {
  for (const Batch& batch : surface.Used()) {
    ShapeRun run{.begin = batch.begin, .end = batch.end};
    run.texture = batch.texture.Get();
    run.isText = batch.isText;
    run.material = batch.material.Get();
    run.toWorld = &toWorld;
    run.hasDepth = hasDepth;
    DrawShapes(buffer, run);
  }
}
}  // namespace engine
