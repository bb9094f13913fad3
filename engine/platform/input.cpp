#include "engine/platform/input.h"

#include <algorithm>

#include "engine/core/core.h"
#include "engine/platform/recording.h"
#include "engine/platform/system.h"
#include "engine/platform/typing.h"

namespace engine {
namespace {
std::vector<Input::Deed> waiting;
std::vector<Touch> touches, history;
struct Coming {  // to the history
  Touch touch;
  double moment = 0;
};
std::vector<Coming> coming;
bool isBackPressed = false, areSeveralAllowed = true;

bool IsOver(const Touch& touch) { return touch.phase == Touch::Ended || touch.phase == Touch::Canceled; }
Touch* Find(int finger) {
  const auto found = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.finger == finger; });
  return found == touches.end() ? nullptr : &*found;
}

bool IsWaiting(int finger) {
  return std::any_of(waiting.begin(), waiting.end(), [&](const Input::Deed& deed) {
    return deed.kind <= Input::Deed::Cancel && deed.finger == finger;
  });
}

// False: the finger has its phase for this frame, and the next one takes this.
bool TakeFinger(const Input::Deed& deed) {
  Touch* touch = Find(deed.finger);
  if (deed.kind == Input::Deed::Down) {
    if (touch && !IsOver(*touch)) touch->phase = Touch::Canceled;  // nobody told that it was lifted
    if (touch) return false;
    // What a finger does that was not let in finds no touch, up to its end.
    if (areSeveralAllowed || touches.empty()) {
      const auto before = float(Now.real - deed.moment);
      touches.push_back({.finger = deed.finger, .position = deed.position, .before = before});
    }
    return true;
  }
  if (!touch) return true;
  if (touch->phase == Touch::Began || IsOver(*touch)) return false;
  touch->moved += deed.position - touch->position;
  touch->position = deed.position;
  if (deed.kind != Input::Deed::Move) touch->phase = deed.kind == Input::Deed::Up ? Touch::Ended : Touch::Canceled;
  else if (touch->moved != vec2(0)) touch->phase = Touch::Moved;
  return true;
}

void TakeText(const Input::Deed& deed) {
  const Ref<Typist> typist = CurrentTypist();
  if (!typist) return;
  Guarded("typing", [&] {
    if (deed.kind == Input::Deed::Text) typist->OnText(deed.text);
    else if (deed.kind == Input::Deed::Composition) typist->OnComposition(deed.text, deed.cursor);
    else typist->OnKey(deed.text);
  });
}
}  // namespace

void Input::Put(Deed deed) {
  constexpr Touch::Phase phases[] = {Touch::Began, Touch::Moved, Touch::Ended, Touch::Canceled};
  if (deed.kind <= Deed::Cancel)
    coming.push_back({{.finger = deed.finger, .phase = phases[deed.kind], .position = deed.position}, deed.moment});
  waiting.push_back(std::move(deed));
}
void Input::LiftAll() {
  for (const Touch& touch : touches)
    if (!IsOver(touch)) Put({.kind = Deed::Cancel, .finger = touch.finger, .position = touch.position});
}
bool Input::IsInUse(int finger) { return Find(finger) || IsWaiting(finger); }

void TakeInput() {
  std::erase_if(touches, IsOver);
  for (Touch& touch : touches) touch.phase = Touch::Stationary, touch.moved = vec2(0);
  isBackPressed = false;

  ReplayFingers();
  history.clear();
  std::erase_if(coming, [](Coming& next) {
    if (next.moment > Now.real) return false;
    next.touch.before = float(Now.real - next.moment);
    history.push_back(next.touch);
    return true;
  });

  static std::vector<Input::Deed> deeds;
  deeds.clear();
  deeds.swap(waiting);
  for (Input::Deed& deed : deeds) {
    const bool isFinger = deed.kind <= Input::Deed::Cancel;
    if (deed.moment > Now.real || (isFinger && (IsWaiting(deed.finger) || !TakeFinger(deed)))) {
      waiting.push_back(std::move(deed));
      continue;
    }
    RecordDeed(deed);
    if (deed.kind == Input::Deed::Back) isBackPressed = true;
    else if (!isFinger) TakeText(deed);
  }
}

const std::vector<Touch>& Touches() { return touches; }
const std::vector<Touch>& TouchHistory() { return history; }
bool IsBackPressed() { return isBackPressed; }
void AllowSeveralFingers(bool allow) { areSeveralAllowed = allow; }
}  // namespace engine
