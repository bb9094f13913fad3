// The fixture for the tests of this folder: a document on a canvas, and a finger.
#pragma once

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/detail/document.h"
#include "engine/engine.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "game/framework/words.h"

namespace VX {
class TouchFixture : public testing::Test {
 protected:
  void SetUp() override {
    Screen::Open({});
    canvas->Add<Canvas>();
  }
  void TearDown() override {
    canvas->Destroy();
    if (original) original->Destroy();
    World::Step();
  }
  template <class View> Ref<View> Show(const std::string& text) {
    ObjectDocument document;
    EXPECT_TRUE(ReadDocument(Json(text), document));
    original = MakeTemplate(document);
    return Copy(original, canvas)->Get<View>();
  }

  static void Run(float seconds) {
    for (float t = 0; t < seconds; t += Now.delta) World::Step();
  }
  static void Finger(Input::Deed::Kind kind, vec2 units, int finger = 0) {
    Input::Put({.kind = kind, .finger = finger, .position = Canvas::UnitsToPixels(units)});
    World::Step();
  }
  static void Down(vec2 units) { Finger(Input::Deed::Down, units); }
  static void Up(vec2 units) { Finger(Input::Deed::Up, units); }
  static void Tap(vec2 units) {
    Down(units);
    Up(units);
  }
  static void Swipe(vec2 from, vec2 step, int steps) {
    Down(from);
    for (int i = 1; i <= steps; ++i) Finger(Input::Deed::Move, from + float(i) * step);
    Up(from + float(steps) * step);
  }

  Ref<GameObject> canvas = GameObject::Make("canvas"), original;
};
}  // namespace VX
