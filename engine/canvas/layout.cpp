#include <algorithm>

#include <glm/common.hpp>

#include "engine/canvas.h"
#include "engine/core/core.h"

namespace engine {
REGISTER(Layout)

namespace {
vec2 WantedSize(const GameObject& object, float width) {
  vec2 wanted{0};
  for (Component* c : Core::ComponentsOf(object))
    if (const auto* widget = Core::As<Widget>(*c))
      wanted = glm::max(wanted, widget->WantedSize(width > 0 ? width : 1e9f));
  return wanted;
}

// The size of a child. Anchors may stretch it to `room`, across the row or column.
vec2 SizeOf(const GameObject& child, const Layout& layout, const vec2& room) {
  if (layout.kind == Layout::Grid) return layout.cell;
  const int across = layout.kind == Layout::Row ? 1 : 0;
  vec2 size = child.size;
  size[across] += std::max(0.0f, room[across]) * (child.anchorMax - child.anchorMin)[across];
  const vec2 fitted = Core::Fit(child, size);
  if (fitted != size || (size.x && size.y)) return fitted;
  const vec2 wanted = WantedSize(child, size.x);
  return {size.x ? size.x : wanted.x, size.y ? size.y : wanted.y};
}

// How much narrower a child of a row can become. A width of its own stays.
float Spare(const GameObject& child, float width) {
  float least = 1;
  for (Component* c : Core::ComponentsOf(child))
    if (const auto* widget = Core::As<Widget>(*c)) least = std::min(least, widget->LeastWidth());
  return child.size.x ? 0 : width * (1 - least);
}

int Columns(const Layout& layout, float room) {
  return std::max(1, Floor((room + layout.gap.x + 0.01f) / std::max(1.0f, layout.cell.x + layout.gap.x)));
}

// The size that all children need together, including gaps.
vec2 Need(const Layout& layout, const vec2& room) {
  vec2 need{0};
  int count = 0;
  const int along = layout.kind == Layout::Row ? 0 : 1;
  for (const GameObject* child : Core::ChildrenOf(*layout.Object())) {
    if (!child->IsActive()) continue;
    ++count;
    if (layout.kind == Layout::Grid) continue;
    const vec2 size = SizeOf(*child, layout, room);
    need[along] += size[along] + (count > 1 ? layout.gap[along] : 0);
    need[1 - along] = std::max(need[1 - along], size[1 - along]);
  }
  if (layout.kind == Layout::Grid && count) {
    const int columns = std::min(count, Columns(layout, room.x)), rows = (count + columns - 1) / columns;
    need = vec2(columns, rows) * (layout.cell + layout.gap) - layout.gap;
  }
  return need;
}
}  // namespace

vec2 Layout::Fit(const vec2& given) const {
  if (!fitsChildren || !IsEnabled()) return given;
  const GameObject& object = *Object();
  const vec2 borders(border.x + border.z, border.y + border.w);
  const auto need = [&](const vec2& size) {
    const auto& children = Core::ChildrenOf(object);
    const bool isEmpty = std::none_of(children.begin(), children.end(), [](auto* child) { return child->IsActive(); });
    return (isEmpty ? WantedSize(object, size.x - borders.x) : Need(*this, size - borders)) + borders;
  };
  vec2 size = given;
  if (object.anchorMin.x == object.anchorMax.x && kind != Grid) size.x = need({0, given.y}).x;
  if (object.anchorMin.y == object.anchorMax.y) size.y = need({size.x, 0}).y;
  return size;
}

bool Layout::Arrange(const vec2& size) const {
  if (!IsEnabled()) return false;
  const vec2 low(border.x, border.y), room = size - low - vec2(border.z, border.w);
  vec2 free = room - Need(*this, room);
  float share = 0;  // of the space that the children can spare
  if (kind == Row && room.x > 0 && free.x < 0) {
    float spare = 0;
    for (const GameObject* child : Core::ChildrenOf(*Object()))
      if (child->IsActive()) spare += Spare(*child, SizeOf(*child, *this, room).x);
    if (spare > 0) share = std::min(1.0f, -free.x / spare);
    free.x += share * spare;
  }
  const int columns = kind == Grid ? Columns(*this, room.x) : 0;
  // The upper left corner of the next child.
  vec2 at(low.x + free.x * align.x, size.y - border.w - free.y * (1 - align.y));
  int count = 0;
  for (const GameObject* child : Core::ChildrenOf(*Object())) {
    if (!child->IsActive()) {
      Core::Lay(*child, nullptr);
      continue;
    }
    vec2 own = SizeOf(*child, *this, room);
    if (share > 0) own.x -= share * Spare(*child, own.x);
    vec2 place(at.x, at.y - own.y);
    if (kind == Row) place.y = low.y + (room.y - own.y) * align.y;
    if (kind == Column) place.x = low.x + (room.x - own.x) * align.x;
    if (kind == Grid) place += vec2(count % columns, -(count / columns)) * (cell + gap);
    const Rect laid{place, own};
    Core::Lay(*child, &laid);
    if (kind == Row) at.x += own.x + gap.x;
    if (kind == Column) at.y -= own.y + gap.y;
    ++count;
  }
  return true;
}
}  // namespace engine
