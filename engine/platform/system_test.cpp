#include "engine/platform/system.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/core.h"
#include "engine/device.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/typing.h"

using namespace engine;

namespace {
class Windows : public testing::Test {
 protected:
  void SetUp() override {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Screen::Open({.hasWindow = true, .width = 1280, .height = 720});
    if (!Screen::Window()) GTEST_SKIP() << "another test has opened a screen without a window";
    BeginToHear();
    Frame();
  }
  static void Key(uint32_t type, SDL_Keycode code) {
    SDL_Event event{.type = type};
    event.key.keysym.sym = code;
    Send(event);
  }
  static void Mouse(uint32_t type, int x, int y) {
    SDL_Event event{.type = type};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    Send(event);
  }
  static void Finger(uint32_t type, int64_t id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    Send(event);
  }
  static void Send(SDL_Event& event) { SDL_PushEvent(&event); }
  static const std::vector<Touch>& Frame() {
    HearInput();
    World::Step(SteadyTime(), false);
    return Touches();
  }
};

TEST_F(Windows, TurnMouseScreenAndKeysIntoFingers) {
  SetKeyFingers({{"F", {-100, 50}}});
  Key(SDL_KEYDOWN, SDLK_f);
  Mouse(SDL_MOUSEBUTTONDOWN, 0, 0);
  Finger(SDL_FINGERDOWN, 77, 0.25f, 1);
  const std::vector<Touch>& touches = Frame();
  ASSERT_EQ(touches.size(), 3u);
  EXPECT_TRUE(touches[0].finger == 1 && touches[0].position == vec2(540, 410));
  EXPECT_TRUE(touches[1].finger == 0 && touches[1].position == vec2(0.5f, 719.5f));
  EXPECT_TRUE(touches[2].finger == 2 && touches[2].position == vec2(320, 0));

  Finger(SDL_FINGERMOTION, 77, 0.5f, 0.5f);
  Key(SDL_KEYUP, SDLK_f);
  Frame();
  EXPECT_TRUE(touches[0].phase == Touch::Ended && touches[1].phase == Touch::Stationary);
  EXPECT_EQ(touches[2].moved, vec2(320, 360));

  SDL_Event away{.type = SDL_WINDOWEVENT};
  away.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  Send(away);
  Frame();
  EXPECT_TRUE(!System().hasFocus && touches.size() == 2 && touches[0].phase == Touch::Canceled);
}

TEST_F(Windows, ScrollWithWheelAndArrowKeys) {
  SetKeyFingers({{"Left", {0, 0}}});
  SDL_Event wheel{.type = SDL_MOUSEWHEEL};
  wheel.wheel.preciseY = -1;
  Send(wheel);
  Key(SDL_KEYDOWN, SDLK_UP);
  Key(SDL_KEYDOWN, SDLK_LEFT);  // this key is a finger
  Frame();
  ASSERT_EQ(Input::Scrolls().size(), 2u);
  EXPECT_EQ(Input::Scrolls()[0].steps, vec2(0, -1));
  EXPECT_EQ(Input::Scrolls()[1].steps, vec2(0, 1));
  Key(SDL_KEYUP, SDLK_LEFT);
  Frame();
  EXPECT_TRUE(Input::Scrolls().empty());
  Frame();
}

TEST_F(Windows, KeepTheScreenOnOnlyWhileSomethingIsWatched) {
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
  Device::KeepScreenOn();
  Frame();
  EXPECT_FALSE(SDL_IsScreenSaverEnabled());
  std::this_thread::sleep_for(std::chrono::milliseconds(1100));
  Frame();
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}

struct Name : Thing, Typist {
  void OnText(std::string_view typed) override { text += typed; }
  void OnComposition(std::string_view, int) override {}
  void OnKey(std::string_view key) override {
    keys += key;
    if (key == "Escape") StopTyping();
  }
  std::string text, keys;
};

TEST_F(Windows, GiveKeysToWhoeverTypes) {
  Name name;
  SetKeyFingers({{"F", {0, 0}}});
  StartTyping(&name, {{10, 10}, {200, 30}});
  Key(SDL_KEYDOWN, SDLK_f);
  SDL_Event text{.type = SDL_TEXTINPUT};
  SDL_strlcpy(text.text.text, "凛", sizeof text.text.text);
  Send(text);
  Key(SDL_KEYDOWN, SDLK_ESCAPE);
  EXPECT_TRUE(Frame().empty());
  EXPECT_EQ(name.text + name.keys, "凛FEscape");

  Key(SDL_KEYUP, SDLK_ESCAPE);  // the key press has only ended the text input
  Frame();
  EXPECT_FALSE(IsBackPressed());
  Key(SDL_KEYDOWN, SDLK_ESCAPE);
  Frame();
  EXPECT_FALSE(IsBackPressed());
  Key(SDL_KEYUP, SDLK_ESCAPE);
  Frame();
  EXPECT_TRUE(IsBackPressed());
  Frame();
  EXPECT_FALSE(IsBackPressed());
}
}  // namespace
