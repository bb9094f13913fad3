// The triangles of a canvas in drawing order.
#pragma once

#include <span>

#include "engine/canvas/mask_shape.h"
#include "engine/canvas/seen_fields.h"
#include "engine/render/models/shapes.h"

namespace engine {
// The values that a widget inherits from its parents, in canvas units.
struct Inherited {
  float alpha = 1, light = 1;
  vec3 shift{0};                        // on a pressed button
  Color ink = kClear;                   // color of texts on a selected or disabled button; clear: unchanged
  const GameObject* content = nullptr;  // the content of the ScrollArea around it
  MaskShape clip;
  bool operator==(const Inherited&) const = default;
};

// The cached triangles of a widget.
struct DrawnWidget {
  struct Run {
    Ref<Texture> texture;
    Ref<Material> material;
    bool isText = false;
    size_t begin = 0, end = 0;  // of its indices
    size_t firstCorner = 0, endOfCorners = 0;
    Rect bounds;
  };
  bool isStale = true;  // Build must be called
  uint32_t building = 0;
  bool isNone = false;  // the widget draws nothing
  SeenFields fields;
  Shape own;  // relative to the object
  Rect ownBounds;
  Rect area;
  float scale = 0;        // see Shape::pixels
  int64_t scaledIn = -1;  // the last frame in which it changed

  uint32_t moveStamp = 0, canvasStamp = 0;
  float press = 0;
  Inherited inherited;
  Shape placed;  // relative to the canvas, clipped and faded
  std::vector<Run> runs;
};

// A group that is fading. Its widgets are drawn on a surface of their own, which is then shown as one picture. So
// nothing shines through what covers it.
struct FadingGroup {
  float alpha = 1;
  size_t around = 0;          // 1 + the number of the fading group that contains it, or 0
  size_t begin = 0, end = 0;  // of its widgets
  bool operator==(const FadingGroup&) const = default;
};

class Sheet {
 public:
  static void FreeTextures();         // in each frame: those that no fading group has needed for some seconds
  std::vector<DrawnWidget*> widgets;  // in drawing order
  std::vector<FadingGroup> fading;    // from outside to inside
  bool hasChanged = false;
  uint32_t drawing = 0;  // the number of the last frame in which the canvas was visible

  // The coordinate system of the corners. The stamp changes with it.
  mat4 toCanvas{1};
  vec4 pixels{0};  // the canvas's middle in screen pixels, and pixels per unit; 0 for a canvas in the world
  uint32_t stamp = 0, canvasStamp = 0;

  void Begin();
  void End();  // sorts changed triangles into as few batches as possible, and uploads them
  size_t BatchCount() const;
  void Draw(const mat4& toWorld, bool hasDepth) const;

 private:
  struct Batch {
    Ref<Texture> texture;
    Ref<Material> material;
    bool isText = false;
    bool isPlain = false;  // takes no pictures
    Rect bounds;
    std::vector<std::pair<const DrawnWidget*, const DrawnWidget::Run*>> runs;
    size_t begin = 0, end = 0;
  };
  struct Surface {            // the first one is what the canvas shows; the others are textures
    size_t level = 0;         // 0: the canvas itself, or a texture that no group needs
    std::vector<Rect> taken;  // by its groups, which don't overlap
    std::vector<const DrawnWidget*> widgets;
    std::vector<Batch> batches;
    size_t used = 0;  // so many of the batches; the others keep their memory
    std::span<Batch> Used() { return std::span(batches).first(used); }
    std::span<const Batch> Used() const { return std::span(batches).first(used); }
  };
  void FillSurfaces();
  size_t SurfaceFor(size_t level, const Rect& bounds);
  static void Sort(Surface& surface);
  static void Draw(const Surface& surface, const ShapeBuffer& buffer, const mat4& toWorld, bool hasDepth);
  std::vector<DrawnWidget*> before_;  // the widgets of the last frame, for comparison only
  std::vector<FadingGroup> fadingBefore_;
  std::vector<DrawnWidget> groups_;  // the picture of each fading group
  std::vector<Surface> surfaces_;
  std::vector<size_t> surfaceOf_, open_;  // only for FillSurfaces: of the canvas itself, and then of each group
  ShapeBuffer buffer_;
};
}  // namespace engine
