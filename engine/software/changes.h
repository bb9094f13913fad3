#pragma once

namespace engine::Software {
// Most of what moves in a menu at rest are a few small things on a canvas. From now on, only the rectangles around them
// are drawn again.
void DrawOnlyChanges();
}  // namespace engine::Software
