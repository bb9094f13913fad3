// The visible canvases, and the widget under a finger.
#pragma once

#include <optional>

#include "engine/canvas.h"
#include "engine/core/place.h"

namespace engine {
// In each frame
void TouchWidgets();                // after Start, before Update
void PrepareCanvases();             // before it is drawn: layouts, and the triangles of changed widgets
void DrawCanvases(Camera* camera);  // those of this camera; null: those on top of the screen
Rect UsedScreen();                  // the pixels that a canvas can fill; the rest is a border

struct FingerRay {
  vec3 from, along;
  // The intersection with the plane of an object, in the object's units; NaN if there is none.
  vec2 On(const mat4& toWorld) const;
};
struct Inherited;
class Sheet;

struct Canvases {
  // From back to front: sorted by the depth of the camera, then canvases in the world before those that fill the
  // screen, then by order, then by their place in the scene. Canvases without a camera follow the cameras of their
  // depth.
  static const std::vector<Canvas*>& Sorted();
  static Canvas* Above(const GameObject& object);    // the canvas of an object; null: it is not on a canvas
  static const Canvas& Whole(const Canvas& canvas);  // the outermost canvas above this one, or itself
  static Camera* CameraOf(const Canvas& canvas);     // null: it fills the screen
  static bool IsSeen(const Canvas& canvas);          // its camera is enabled and shows its layer

  static mat4 UnitsToPixels(const Canvas& whole);  // only for canvases that fill the screen
  static Rect ScreenInUnits(const Canvas& whole);  // includes the area outside of the safe area
  static mat4 PixelsBefore(const Camera& camera);  // a plane in the world that exactly fills the camera's picture
  static FingerRay RayThrough(vec2 pixels, const Canvas* canvas);
  static const Widget* ListenerAt(vec2 pixels);  // the widget that a finger would touch there; null: none

  struct Walk;
  static const Sheet* SheetOf(const Canvas& canvas) { return canvas.sheet_.get(); }  // null: it was never drawn
  static void Show(Canvas& canvas, const Inherited& inherited, float alpha);
  static void Draw(const Canvas& canvas, const mat4& toWorld);
};
}  // namespace engine
