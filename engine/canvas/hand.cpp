#include "engine/hand.h"

#include "engine/canvas/canvases.h"
#include "engine/platform/input.h"

namespace engine {
static vec2 PixelsOf(const Canvas& whole, const vec3& place) {
  if (whole.isInWorld) {
    const Ref<Camera> camera = whole.camera ? whole.camera : Camera::Main();
    return camera ? vec2(camera->ToScreen(place)) : vec2(-1);
  }
  return Canvases::UnitsToPixels(whole) * vec4(whole.Object()->PointToLocal(place), 1);
}

bool Hand::Tap(const Widget& widget, const Ref<GameObject>& part) {
  constexpr int finger = 0;
  constexpr double held = 0.06;  // seconds
  const GameObject& object = part ? *part : *widget.Object();
  const Canvas* const canvas = Canvases::Above(object);
  if (!widget.IsEnabled() || !object.IsActiveInHierarchy() || !canvas || Input::IsInUse(finger)) return false;
  const Canvas& whole = Canvases::Whole(*canvas);
  const Rect area = object.Area();
  // The middle first, then places around it.
  for (const float x : {0.5f, 0.25f, 0.75f})
    for (const float y : {0.5f, 0.25f, 0.75f}) {
      const vec2 place = PixelsOf(whole, object.PointToWorld(vec3(area.min + area.size * vec2(x, y), 0)));
      if (!Rect{vec2(0), ScreenSize()}.Contains(place) || Canvases::ListenerAt(place) != &widget) continue;
      Input::Put({.kind = InputEvent::Down, .finger = finger, .position = place});
      Input::Put({.kind = InputEvent::Up, .finger = finger, .position = place, .moment = Now.real + held});
      return true;
    }
  return false;
}

void Hand::PressBack() { Input::Put({.kind = InputEvent::Back}); }
}  // namespace engine
