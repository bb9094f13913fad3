#include "engine/platform/system.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/canvas.h"
#include "engine/core/core.h"
#include "engine/device.h"
#include "engine/platform/event_time.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/typing.h"

namespace engine {
namespace {
SystemState state;
Ref<Typist> typist;

struct Finger {
  enum Source { Mouse, Screen, Key } source;
  int64_t id;
  int number;
  vec2 place;
};
std::vector<Finger> fingers;  // only those that are down
struct Key {
  SDL_Keycode code;
  vec2 place;
};
std::vector<Key> keyFingers;

// From the middle of a point of the window, counted from the upper left, to pixels from the lower left.
vec2 ToPixels(int x, int y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(Screen::Window(), &width, &height);
  return vec2((float(x) + 0.5f) / float(width), 1 - (float(y) + 0.5f) / float(height)) * Screen::Size();
}

void Press(Finger::Source source, int64_t id, vec2 place, double moment) {
  int number = source == Finger::Key ? 1 : 0;  // 0 is reserved for the mouse
  while (Input::IsInUse(number) ||
         std::any_of(fingers.begin(), fingers.end(), [&](const Finger& f) { return f.number == number; }))
    ++number;
  fingers.push_back({source, id, number, place});
  Input::Put({.kind = InputEvent::Down, .finger = number, .position = place, .moment = moment});
}
void Go(Finger::Source source, int64_t id, InputEvent::Kind kind, const vec2* place, double moment) {
  const auto finger =
      std::find_if(fingers.begin(), fingers.end(), [&](const Finger& f) { return f.source == source && f.id == id; });
  if (finger == fingers.end()) return;
  if (place) finger->place = *place;
  Input::Put({.kind = kind, .finger = finger->number, .position = finger->place, .moment = moment});
  if (kind != InputEvent::Move) fingers.erase(finger);
}
void LiftAll(double moment) {
  while (!fingers.empty()) Go(fingers[0].source, fingers[0].id, InputEvent::Cancel, nullptr, moment);
}

// Where the mouse points, or the middle of the screen if it is elsewhere.
vec2 PointedAt() {
  int x = 0, y = 0;
  if (SDL_GetMouseFocus() != Screen::Window()) return Screen::Size() / 2.0f;
  SDL_GetMouseState(&x, &y);
  return ToPixels(x, y);
}
bool HearArrow(SDL_Keycode code, double moment) {
  const vec2 steps(float(code == SDLK_RIGHT) - float(code == SDLK_LEFT),
                   float(code == SDLK_UP) - float(code == SDLK_DOWN));
  if (steps == vec2(0)) return false;
  Input::Put({.kind = InputEvent::Scroll, .position = PointedAt(), .steps = steps, .moment = moment});
  return true;
}

void HearKey(const SDL_KeyboardEvent& event, double moment) {
  const SDL_Keycode code = event.keysym.sym;
  const bool isDown = event.type == SDL_KEYDOWN;
  if (!isDown) Go(Finger::Key, code, InputEvent::Up, nullptr, moment);
  if (typist && isDown) {
    const bool isControl = event.keysym.mod & (KMOD_CTRL | KMOD_GUI);
    if (isControl && code == SDLK_v)
      return Input::Put({.kind = InputEvent::Text, .text = Device::Copied(), .moment = moment});
    std::string name = SDL_GetKeyName(code);
    if (isControl) name = "Ctrl+" + name;
    else if (event.keysym.mod & KMOD_SHIFT) name = "Shift+" + name;
    Input::Put({.kind = InputEvent::Key, .text = name, .moment = moment});
  }
  if (typist) return;
  const bool isFinger =
      std::any_of(keyFingers.begin(), keyFingers.end(), [&](const Key& key) { return key.code == code; });
  if (isDown && !isFinger && HearArrow(code, moment)) return;
  if (event.repeat) return;
  if (isDown && code == SDLK_F11) Screen::ToggleFullScreen();
  if (isDown && code == SDLK_F12) Input::Put({.kind = InputEvent::Tools, .moment = moment});
  static bool isBackDown = false;  // false if the key was pressed to end text input
  if (code == SDLK_ESCAPE || code == SDLK_AC_BACK) {
    if (!isDown && isBackDown) Input::Put({.kind = InputEvent::Back, .moment = moment});
    isBackDown = isDown;
  }
  for (const Key& key : keyFingers)
    if (isDown && key.code == code) Press(Finger::Key, code, Canvas::UnitsToPixels(key.place), moment);
}

void HearWindow(uint8_t event, double moment) {
  ++Screen::losses;  // the window may have been resized or uncovered
  if (event == SDL_WINDOWEVENT_MINIMIZED || event == SDL_WINDOWEVENT_HIDDEN) state.isPaused = true;
  if (event == SDL_WINDOWEVENT_RESTORED || event == SDL_WINDOWEVENT_SHOWN) state.isPaused = false;
  if (event == SDL_WINDOWEVENT_FOCUS_GAINED) state.hasFocus = true;
  if (event == SDL_WINDOWEVENT_FOCUS_LOST) state.hasFocus = false;
  if (state.isPaused || !state.hasFocus) LiftAll(moment);
}

void Hear(const SDL_Event& event, double moment) {
  state.lastInput = moment;
  switch (event.type) {
    case SDL_QUIT: state.isAskedToEnd = true; return;
    case SDL_APP_WILLENTERBACKGROUND: state.isPaused = true; return LiftAll(moment);
    case SDL_APP_DIDENTERFOREGROUND: state.isPaused = false; return;
    case SDL_WINDOWEVENT: return HearWindow(event.window.event, moment);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return HearKey(event.key, moment);
    case SDL_TEXTINPUT: return Input::Put({.kind = InputEvent::Text, .text = event.text.text, .moment = moment});
    case SDL_TEXTEDITING:
      return Input::Put(
          {.kind = InputEvent::Composition, .text = event.edit.text, .cursor = event.edit.start, .moment = moment});
    case SDL_TEXTEDITING_EXT:
      Input::Put({.kind = InputEvent::Composition,
                  .text = event.editExt.text,
                  .cursor = event.editExt.start,
                  .moment = moment});
      return SDL_free(event.editExt.text);
    default: break;
  }
  if (event.type == SDL_MOUSEWHEEL) {
    const vec2 steps(event.wheel.preciseX, event.wheel.preciseY);
    Input::Put({.kind = InputEvent::Scroll, .position = PointedAt(), .steps = steps, .moment = moment});
  } else if (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP) {
    if (event.button.button != SDL_BUTTON_LEFT) return;
    const vec2 place = ToPixels(event.button.x, event.button.y);
    if (event.type == SDL_MOUSEBUTTONDOWN) Press(Finger::Mouse, 0, place, moment);
    else Go(Finger::Mouse, 0, InputEvent::Up, &place, moment);
  } else if (event.type == SDL_MOUSEMOTION) {
    const vec2 place = ToPixels(event.motion.x, event.motion.y);
    Go(Finger::Mouse, 0, InputEvent::Move, &place, moment);
  } else if (event.type == SDL_FINGERDOWN || event.type == SDL_FINGERMOTION || event.type == SDL_FINGERUP) {
    const vec2 place = vec2(event.tfinger.x, 1 - event.tfinger.y) * Screen::Size();
    const int64_t id = event.tfinger.fingerId;
    if (event.type == SDL_FINGERDOWN) Press(Finger::Screen, id, place, moment);
    else Go(Finger::Screen, id, event.type == SDL_FINGERUP ? InputEvent::Up : InputEvent::Move, &place, moment);
  }
}
}  // namespace

const SystemState& System() { return state; }
void CountAsInput(double moment) { state.lastInput = std::max(state.lastInput, moment); }
Ref<Typist> CurrentTypist() { return typist; }

void BeginToHear() {
  if (!Screen::Window()) return;
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
  SDL_StopTextInput();  // SDL starts it with the window, and it would swallow keys
}

static double screenOnUntil = 0;
void Device::KeepScreenOn() { screenOnUntil = SteadyTime() + 1; }
bool IsWatched() { return SteadyTime() < screenOnUntil; }

// SDL itself would never let it go dark.
static void LetScreenGoDark(bool isAllowed) {
  if (isAllowed == bool(SDL_IsScreenSaverEnabled())) return;
  if (isAllowed) SDL_EnableScreenSaver();
  else SDL_DisableScreenSaver();
}

void HearInput() {
  if (!Screen::Window()) return;
  LetScreenGoDark(!IsWatched());
  std::optional<double> told;
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (event.type == SDL_SYSWMEVENT) told = TimeToldBy(event);
    // Some systems queue events when they happen, others when SDL polls them.
    else Hear(event, told.value_or(SteadyTime() - (SDL_GetTicks() - event.common.timestamp) * 1e-3));
  }
}

void WaitForInput(double seconds) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  if (seconds > 2e-3 && SDL_WaitEventTimeout(nullptr, int(seconds * 1000) - 1)) return;
  std::this_thread::sleep_until(end);
}

void SetKeyFingers(std::vector<KeyFinger> keys) {
  keyFingers.clear();
  for (const KeyFinger& key : keys) {
    const SDL_Keycode code = SDL_GetKeyFromName(key.key.c_str());
    if (Assert(code != SDLK_UNKNOWN, "there is no key {0}", key.key)) keyFingers.push_back({code, key.place});
  }
}

void StartTyping(Ref<Typist> into, const Rect& pixels) {
  typist = into;
  if (!Screen::Window()) return;
  int width = 1, height = 1;
  SDL_GetWindowSize(Screen::Window(), &width, &height);
  const vec2 scale = vec2(width, height) / Screen::Size();
  const SDL_Rect place = {int(pixels.min.x * scale.x), int(float(height) - pixels.Max().y * scale.y),
                          int(pixels.size.x * scale.x), int(pixels.size.y * scale.y)};
  SDL_SetTextInputRect(&place);
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}
void StopTyping() {
  typist = nullptr;
  if (Screen::Window()) SDL_StopTextInput();
}
}  // namespace engine
