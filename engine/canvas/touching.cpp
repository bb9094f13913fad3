#include <algorithm>

#include <glm/geometric.hpp>

#include "engine/canvas/canvases.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"

namespace engine {
// ---- from pixels to places

vec2 FingerRay::On(const mat4& toWorld) const {
  const vec3 x(toWorld[0]), y(toWorld[1]), origin(toWorld[3]), normal = glm::cross(x, y);
  const vec3 place = from + along * (glm::dot(origin - from, normal) / glm::dot(along, normal)) - origin;
  const vec3 alongX = glm::cross(y, normal), alongY = glm::cross(normal, x);
  return {glm::dot(place, alongX) / glm::dot(x, alongX), glm::dot(place, alongY) / glm::dot(y, alongY)};
}
FingerRay Canvases::RayThrough(vec2 pixels, const Canvas* canvas) {
  const Canvas* whole = canvas ? &Whole(*canvas) : nullptr;
  if (whole && !whole->isInWorld) {
    const mat4& toWorld = whole->Object()->ToWorld();
    const mat4 units = UnitsToPixels(*whole);
    return {toWorld * vec4((pixels - vec2(units[3])) / units[0][0], 0, 1), toWorld * vec4(0, 0, 1, 0)};
  }
  const Ref<Camera> camera = whole && whole->camera ? whole->camera : Camera::Main();
  if (!camera) return {{}, {}};
  const vec3 near = camera->ToWorld({pixels, camera->near});
  return {near, camera->ToWorld({pixels, camera->near + 1}) - near};
}
vec2 Touch::On(const GameObject& object) const {
  return Canvases::RayThrough(position, Canvases::Above(object)).On(object.ToWorld());
}
namespace {
struct Finger {
  int number = 0;
  vec2 from{0};        // where the finger went down
  Ref<Widget> holder;  // the widget that gets the calls
  bool isDrag = false;
};
std::vector<Finger> fingers;

// ---- the widget under a finger

template <class T> T* As(Component& component) { return component.IsEnabled() ? Core::As<T>(component) : nullptr; }

bool LetsIn(const GameObject& object, const Rect& area, vec2 place) {
  for (Component* c : Core::ComponentsOf(object)) {
    if (const Group* group = As<Group>(*c); group && !group->isTouchable) return false;
    if (As<Mask>(*c) && !area.Contains(place)) return false;
  }
  return true;
}

// The topmost touchable object under the finger.
const GameObject* FindBelow(const GameObject& object, const FingerRay& ray, const Touch& touch) {
  const auto& placed = Core::PlaceBelow(object);
  const Rect area{-object.pivot * placed.size, placed.size};
  const vec2 place = ray.On(placed.toWorld);
  if (!LetsIn(object, area, place)) return nullptr;

  Core::ArrangeChildren(object);
  const auto& children = Core::ChildrenOf(object);
  for (size_t i = children.size(); i-- > 0;) {
    const GameObject& child = *children[i];
    if (!child.IsActiveInHierarchy() || child.Get<Canvas>()) continue;  // nested canvases are searched separately
    if (const GameObject* found = FindBelow(child, ray, touch)) return found;
  }
  if (!area.Contains(place)) return nullptr;
  for (Component* c : Core::ComponentsOf(object))
    if (Widget* widget = As<Widget>(*c); widget && widget->isTouchable && widget->Accepts(touch)) return &object;
  return nullptr;
}

bool AllLetIn(const Canvas& canvas, const FingerRay& ray) {
  if (&Canvases::Whole(canvas) == &canvas) return true;
  for (Ref<GameObject> above = canvas.Object()->Parent(); above; above = above->Parent())
    if (!LetsIn(*above, above->Area(), ray.On(above->ToWorld()))) return false;
  return true;
}

const GameObject* Find(const Touch& touch) {
  const std::vector<Canvas*>& canvases = Canvases::Sorted();
  for (size_t i = canvases.size(); i-- > 0;) {
    const Canvas& canvas = *canvases[i];
    if (!Canvases::IsSeen(canvas)) continue;
    const FingerRay ray = Canvases::RayThrough(touch.position, &canvas);
    if (!AllLetIn(canvas, ray)) continue;
    Core::PlaceOf(*canvas.Object());
    if (const GameObject* found = FindBelow(*canvas.Object(), ray, touch)) return found;
  }
  return nullptr;
}

// Asks the widgets on the object and its parents, from the inside to the outside, until `test` accepts one.
template <class Test> Widget* Ask(const GameObject* hit, Test test) {
  for (; hit; hit = hit->Parent().Get())
    for (Component* c : Core::ComponentsOf(*hit))
      if (Widget* widget = As<Widget>(*c); widget && widget->isTouchable && widget->Listens() && test(*widget))
        return widget;
  return nullptr;
}
Widget* ListenerAt(const Touch& touch) {
  return Ask(Find(touch), [&](Widget& widget) { return widget.Accepts(touch); });
}

// ---- calls

void Call(const Ref<Widget>& widget, void (Widget::*step)(const Touch&), const Touch& touch) {
  if (widget) Guarded("a touch", widget, [&] { ((*widget).*step)(touch); });
}
void Cancel(const Finger& finger, Touch touch) {
  touch.phase = Touch::Canceled;
  Call(finger.holder, &Widget::OnUp, touch);
  if (finger.isDrag) Call(finger.holder, &Widget::OnEndDrag, touch);
}

void Grasp(Finger& finger, Widget* by, const Touch& touch) {
  if (finger.holder == by) return;
  Cancel(finger, touch);
  finger.holder = by;
  Call(finger.holder, &Widget::OnDown, touch);
}
void TryDrag(Finger& finger, const GameObject* from, const Touch& touch) {
  constexpr float slip = 10, usualDpi = 160;  // in dp, a sixteenth of an inch
  const vec2 way = (touch.position - finger.from) / (slip * std::max(1.0f, Screen::Dpi() / usualDpi));
  Widget* by = Ask(from, [&](Widget& widget) { return widget.TakesDrag(way); });
  if (!by) return;
  Grasp(finger, by, touch);
  finger.isDrag = true;
  Call(finger.holder, &Widget::OnBeginDrag, touch);
}

void Begin(const Touch& touch) {
  Finger finger{touch.finger, touch.position, nullptr};
  const GameObject* hit = Find(touch);
  TryDrag(finger, hit, touch);  // a list that is still scrolling takes the finger at once
  if (!finger.isDrag) Grasp(finger, Ask(hit, [&](Widget& widget) { return widget.Accepts(touch); }), touch);
  if (finger.holder) fingers.push_back(finger);
}

// Handles a finger that went down earlier. False: it is finished.
bool Go(Finger& finger, const Touch& touch) {
  const auto isThere = [&] {
    return finger.holder && finger.holder->IsEnabled() && finger.holder->Object()->IsActiveInHierarchy();
  };
  if (!isThere()) {
    Cancel(finger, touch);
    return false;
  }
  const bool hasMoved = touch.moved != vec2(0);
  if (!finger.isDrag && hasMoved) TryDrag(finger, finger.holder->Object().Get(), touch);
  if (finger.isDrag && hasMoved) Call(finger.holder, &Widget::OnDrag, touch);
  if (touch.phase == Touch::Canceled) {
    Cancel(finger, touch);
    return false;
  }
  if (touch.phase != Touch::Ended) {
    if (!finger.isDrag) Call(finger.holder, &Widget::OnHold, touch);
    return true;
  }
  const bool isInside = isThere() && ListenerAt(touch) == finger.holder.Get();
  Call(finger.holder, &Widget::OnUp, touch);
  if (isInside) Call(finger.holder, &Widget::OnClick, touch);
  if (finger.isDrag) Call(finger.holder, &Widget::OnEndDrag, touch);
  return false;
}
}  // namespace

const Widget* Canvases::ListenerAt(vec2 pixels) { return engine::ListenerAt({.position = pixels}); }

void TouchWidgets() {
  for (const Touch& touch : Touches()) {
    const auto known = std::find_if(fingers.begin(), fingers.end(), [&](auto& f) { return f.number == touch.finger; });
    if (touch.phase == Touch::Began) {
      if (known != fingers.end()) fingers.erase(known);
      Begin(touch);
    } else if (known != fingers.end() && !Go(*known, touch)) {
      fingers.erase(known);
    }
  }
  for (const InputEvent& event : Input::Scrolls()) {
    const Touch touch{.position = event.position};
    if (const GameObject* hit = Find(touch))
      Guarded("scrolling", *hit, [&] { Ask(hit, [&](Widget& widget) { return widget.OnScroll(event.steps); }); });
  }
  ScrollArea::MoveAll();
}
}  // namespace engine
