// The canvases that are shown, and what lies under a finger. For the files of this folder.
#pragma once

#include <optional>

#include "engine/canvas.h"
#include "engine/core/place.h"

namespace engine {
struct FingerRay {
  vec3 from, along;
  // Where it meets the plane of an object, in its own units; not a number where they do not meet.
  vec2 On(const mat4& toWorld) const;
};
struct Holders;
class Sheet;

struct Canvases {
  // From the back to the front: by the depth of their camera, what stands in the world before what fills the picture,
  // then by order, then by their places in the scene. Those without a camera follow the cameras of their depth.
  static const std::vector<Canvas*>& Sorted();
  static Canvas* Above(const GameObject& object);    // the canvas on which it lies; none: it only stands in the world
  static const Canvas& Whole(const Canvas& canvas);  // what this one is a part of, or itself
  static Camera* CameraOf(const Canvas& canvas);     // none: it fills the screen
  static bool IsSeen(const Canvas& canvas);          // its camera is on and shows its layer

  static mat4 UnitsToPixels(const Canvas& whole);  // of one that fills its screen
  static Rect ScreenInUnits(const Canvas& whole);  // the part under a notch too
  static mat4 PixelsBefore(const Camera& camera);  // a plane in the world that just fills its picture
  static FingerRay RayThrough(vec2 pixels, const Canvas* canvas);

  struct Walk;
  static const Sheet* SheetOf(const Canvas& canvas) { return canvas.sheet_.get(); }  // none: it was never shown
  static void Show(Canvas& canvas, const Holders& holders);
  static void Draw(const Canvas& canvas, const mat4& toWorld);
};
}  // namespace engine
