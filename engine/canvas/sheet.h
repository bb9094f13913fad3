// The triangles of a canvas, in the order in which they are drawn.
#pragma once

#include "engine/canvas/mask_shape.h"
#include "engine/canvas/seen_fields.h"
#include "engine/render/shapes.h"

namespace engine {
// What a widget takes over from those that hold it, in the units of the canvas.
struct Holders {
  float alpha = 1, light = 1;
  vec3 shift{0};                        // of what stands on a pressed button
  Color ink = kClear;                   // of texts on a chosen or disabled one; clear: their own
  const GameObject* content = nullptr;  // of the list around it
  MaskShape clip;
  bool operator==(const Holders&) const = default;
};

// A widget as it was drawn last.
struct WidgetLook {
  struct Run {
    Ref<Texture> texture;
    Ref<Material> material;
    bool isText = false;
    size_t begin = 0, end = 0;  // of its indices
    Rect bounds;
  };
  bool isStale = true;  // Build is asked for
  uint32_t building = 0;
  bool isNone = false;  // it has no look of its own
  SeenFields fields;
  Shape own;  // in the units of its object
  Rect ownBounds;
  vec2 size{0};
  float scale = 0;  // pixels to a unit, upright

  uint32_t moveStamp = 0, canvasStamp = 0;
  float press = 0;
  Holders holders;
  Shape placed;  // on the canvas
  std::vector<Run> runs;
};

class Sheet {
 public:
  std::vector<WidgetLook*> looks;  // in their order
  bool hasChanged = false;
  uint32_t drawing = 0;  // the last one in which it was seen

  // The space in which the corners lie, with another stamp whenever it has changed.
  mat4 toCanvas{1};
  vec4 pixels{0};  // of the screen: where the middle lies, and how many to a unit; 0: it stands in the world
  uint32_t stamp = 0, canvasStamp = 0;

  void Begin();
  void End();  // makes few batches of what has changed, and sends them
  size_t BatchCount() const { return batches_.size(); }
  void Draw(const mat4& toWorld, bool hasDepth) const;

 private:
  struct Batch {
    Ref<Texture> texture;
    Ref<Material> material;
    bool isText = false;
    Rect bounds;
    std::vector<std::pair<const WidgetLook*, const WidgetLook::Run*>> runs;
    size_t begin = 0, end = 0;
  };
  void Sort();
  std::vector<WidgetLook*> before_;  // only to be compared
  std::vector<Batch> batches_;
  ShapeBuffer buffer_;
};
}  // namespace engine
