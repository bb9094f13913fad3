#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/world.h"

using namespace engine;
using Input::Deed;

namespace {
class InputFieldTest : public testing::Test {
 protected:
  InputFieldTest() {
    Screen::Open({.width = 1280, .height = 720});
    const auto canvas = GameObject::Make("canvas");
    canvas->Add<Canvas>();
    const auto object = GameObject::Make("field", canvas);
    object->size = {200, 50};
    field = object->Add<InputField>();
    const auto view = GameObject::Make("view", object);
    view->size = {200, 50};
    field->view = view->Add<Text>();
    field->Changed.Add(field, [this] { events += "changed "; });
    field->Ended.Add(field, [this] { events += "ended "; });
    World::Step();
  }
  ~InputFieldTest() override {
    World::Roots()[0]->Destroy();
    World::Step();
  }
  static void Press(vec2 units) {
    for (const Deed::Kind kind : {Deed::Down, Deed::Up}) {
      Input::Put({.kind = kind, .position = Canvas::UnitsToPixels(units)});
      World::Step();
    }
  }
  static void Do(Deed::Kind kind, std::string text, int cursor = 0) {
    Input::Put({.kind = kind, .text = std::move(text), .cursor = cursor});
    World::Step();
  }
  Ref<InputField> field;
  std::string events;
};

TEST_F(InputFieldTest, TakesWhatIsTyped) {
  Do(Deed::Text, "nobody listens");
  EXPECT_EQ(field->text, "");
  field->limit = 6;
  Press({0, 0});
  const struct {
    Deed::Kind kind;
    std::string input, text, shown;
  } cases[] = {
      {Deed::Text, "小雨", "小雨", "小雨"},
      {Deed::Key, "Left", "小雨", "小雨"},
      {Deed::Composition, "shi", "小雨", "小shi雨"},
      {Deed::Text, "時\n", "小時 雨", "小時 雨"},
      {Deed::Key, "Backspace", "小時雨", "小時雨"},
      {Deed::Key, "Home", "小時雨", "小時雨"},
      {Deed::Key, "Delete", "時雨", "時雨"},
      {Deed::Key, "Shift+End", "時雨", "時雨"},
      {Deed::Text, "<br>1234", "<br>12", "<br>12"},
      {Deed::Key, "Ctrl+A", "<br>12", "<br>12"},
      {Deed::Text, "\xff\x01港", "港", "港"},
      {Deed::Key, "Backspace", "", ""},
      {Deed::Key, "Backspace", "", ""},
  };
  for (const auto& c : cases) {
    Do(c.kind, c.input, 2);
    EXPECT_EQ(field->text, c.text) << c.input;
    EXPECT_EQ(field->view->text, c.shown) << c.input;
  }
  EXPECT_TRUE(field->view->isPlain);
}

TEST_F(InputFieldTest, TellsWhatHappenedToIt) {
  Press({0, 0});
  Do(Deed::Text, "a");
  Do(Deed::Key, "Left");
  Do(Deed::Key, "Return");
  EXPECT_EQ(events, "changed ended ");
  Do(Deed::Text, "b");
  EXPECT_EQ(field->text, "a");

  events.clear();
  field->isSecret = true;
  Press({0, 0});
  Do(Deed::Text, "港");
  EXPECT_EQ(field->view->text, "●●");
  Press({300, 0});
  EXPECT_EQ(events, "changed ended ");

  field->isReadOnly = true;
  Press({0, 0});
  Do(Deed::Text, "c");
  EXPECT_EQ(field->text, "a港");
}

TEST_F(InputFieldTest, TakesWhatAListenerWrites) {
  field->Changed.Add(field, [this] { field->text = "no"; });
  Press({0, 0});
  Do(Deed::Text, "much longer");
  EXPECT_EQ(field->view->text, "no");
  Do(Deed::Text, "!");
  EXPECT_EQ(field->text, "no");
}

TEST_F(InputFieldTest, PutsTheCaretUnderTheFingerAndKeepsItInSight) {
  field->view->size = 20;
  field->text = "一二三四五";
  World::Step();
  Press({-100 + 41, 0});
  Do(Deed::Text, "x");
  EXPECT_EQ(field->text, "一二x三四五");
  const float home = field->view->Object()->localPosition.x;
  Do(Deed::Key, "End");
  Do(Deed::Text, "六七八九十一二三四五");
  EXPECT_NEAR(field->view->Object()->localPosition.x, home + 200 - field->view->WantedSize().x, 0.1f);
  Do(Deed::Key, "Home");
  EXPECT_EQ(field->view->Object()->localPosition.x, home);
}

TEST_F(InputFieldTest, MayVanishWhileItIsWrittenIn) {
  Press({0, 0});
  Do(Deed::Text, "a");
  field->Object()->Destroy();
  Do(Deed::Text, "b");
}
}  // namespace
