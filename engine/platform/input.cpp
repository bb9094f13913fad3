#include "engine/platform/input.h"

#include <algorithm>

#include "engine/core/core.h"
#include "engine/developer.h"
#include "engine/platform/recording.h"
#include "engine/platform/system.h"
#include "engine/platform/typing.h"

namespace engine {
Event<> DeveloperKeyPressed;

namespace {
std::vector<InputEvent> waiting;
std::vector<Touch> touches, history;
struct Coming {  // an event that will be added to the history
  Touch touch;
  double moment = 0;
};
std::vector<Coming> coming;
std::vector<InputEvent> scrolls;
bool isBackPressed = false, areSeveralAllowed = true, forgetsLatePresses = false;

bool IsOver(const Touch& touch) { return touch.phase == Touch::Ended || touch.phase == Touch::Canceled; }
Touch* Find(int finger) {
  const auto found = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.finger == finger; });
  return found == touches.end() ? nullptr : &*found;
}

bool IsWaiting(int finger) {
  return std::any_of(waiting.begin(), waiting.end(), [&](const InputEvent& event) {
    return event.kind <= InputEvent::Cancel && event.finger == finger;
  });
}

// False: the finger already has a phase in this frame, so the event waits for the next one.
bool TakeFinger(const InputEvent& event) {
  Touch* touch = Find(event.finger);
  if (event.kind == InputEvent::Down) {
    if (touch && !IsOver(*touch)) touch->phase = Touch::Canceled;  // the event of lifting it was lost
    if (touch) return false;
    // A rejected finger is ignored until it is lifted.
    if (areSeveralAllowed || touches.empty()) {
      const auto before = float(Now.real - event.moment);
      touches.push_back({.finger = event.finger, .position = event.position, .before = before});
    }
    return true;
  }
  if (!touch) return true;
  if (touch->phase == Touch::Began || IsOver(*touch)) return false;
  touch->moved += event.position - touch->position;
  touch->position = event.position;
  if (event.kind != InputEvent::Move) touch->phase = event.kind == InputEvent::Up ? Touch::Ended : Touch::Canceled;
  else if (touch->moved != vec2(0)) touch->phase = Touch::Moved;
  return true;
}

void TakeText(const InputEvent& event) {
  const Ref<Typist> typist = CurrentTypist();
  if (!typist) return;
  Guarded("typing", typist.As<Thing>(), [&] {
    if (event.kind == InputEvent::Text) typist->OnText(event.text);
    else if (event.kind == InputEvent::Composition) typist->OnComposition(event.text, event.cursor);
    else typist->OnKey(event.text);
  });
}
}  // namespace

void Input::Put(InputEvent event) {
  CountAsInput(event.moment);
  constexpr Touch::Phase phases[] = {Touch::Began, Touch::Moved, Touch::Ended, Touch::Canceled};
  if (event.kind <= InputEvent::Cancel)
    coming.push_back({{.finger = event.finger, .phase = phases[event.kind], .position = event.position}, event.moment});
  waiting.push_back(std::move(event));
}
void Input::LiftAll() {
  for (const Touch& touch : touches)
    if (!IsOver(touch)) Put({.kind = InputEvent::Cancel, .finger = touch.finger, .position = touch.position});
}
const std::vector<InputEvent>& Input::Scrolls() { return scrolls; }
bool Input::IsInUse(int finger) { return Find(finger) || IsWaiting(finger); }
bool Input::IsTapWaiting() {
  return std::ranges::any_of(
      waiting, [](const InputEvent& event) { return event.kind == InputEvent::Down || event.kind == InputEvent::Up; });
}

void TakeInput() {
  std::erase_if(touches, IsOver);
  for (Touch& touch : touches) touch.phase = Touch::Stationary, touch.moved = vec2(0);
  isBackPressed = false;
  scrolls.clear();

  ReplayFingers();
  history.clear();
  std::erase_if(coming, [](Coming& next) {
    if (next.moment > Now.real) return false;
    next.touch.before = float(Now.real - next.moment);
    history.push_back(next.touch);
    return true;
  });

  static std::vector<InputEvent> events;
  events.clear();
  events.swap(waiting);
  constexpr double halt = 0.1;
  if (std::exchange(forgetsLatePresses, false))
    std::erase_if(events, [](const InputEvent& event) {
      return (event.kind == InputEvent::Down || event.kind == InputEvent::Back) && event.moment < Now.real - halt;
    });
  for (InputEvent& event : events) {
    const bool isFinger = event.kind <= InputEvent::Cancel;
    if (event.moment > Now.real || (isFinger && (IsWaiting(event.finger) || !TakeFinger(event)))) {
      waiting.push_back(std::move(event));
      continue;
    }
    RecordInput(event);
    if (event.kind == InputEvent::Back) isBackPressed = true;
    else if (event.kind == InputEvent::Tools) DeveloperKeyPressed();
    else if (event.kind == InputEvent::Scroll) scrolls.push_back(event);
    else if (!isFinger) TakeText(event);
  }
}

const std::vector<Touch>& Touches() { return touches; }
const std::vector<Touch>& TouchHistory() { return history; }
bool IsBackPressed() { return isBackPressed; }
void ForgetLatePresses() { forgetsLatePresses = true; }
void AllowSeveralFingers(bool allow) { areSeveralAllowed = allow; }
}  // namespace engine
