/*
 * Drives an input field as a person would: taps and input events go in, and the tests compare the
 * field's text, its view or the events it sent. The fixture builds a canvas with one field of 200
 * by 50 and a text view inside it. Do puts one event in and steps the world, so a result can be
 * checked right after it. Typing needs a tap on the field first.
 */
#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "engine/text_style.h"
#include "engine/world.h"
#include "testing/fingers.h"

using namespace engine;

namespace {
class InputFieldTest : public testing::Test {
 protected:
  InputFieldTest() {
    Screen::Open({.width = 1280, .height = 720});
    canvas_->Add<Canvas>();
    const auto object = GameObject::Make("field", canvas_);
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
    canvas_->Destroy();
    World::Step();
  }
  static void Do(InputEvent::Kind kind, std::string text, int cursor = 0) {
    Input::Put({.kind = kind, .text = std::move(text), .cursor = cursor});
    World::Step();
  }
  Ref<InputField> field;
  std::string events;

 private:
  Ref<GameObject> canvas_ = GameObject::Make("canvas");
};

TEST_F(InputFieldTest, TakesWhatIsTyped) {
  Do(InputEvent::Text, "nobody listens");
  EXPECT_EQ(field->text, "");
  field->limit = 6;
  Tap({0, 0});
  // The rows depend on their order, because each continues from the state the row before left.
  // With both characters of 時雨 selected by Shift+End, typing replaces them, and the limit of 6
  // cuts the eight typed characters to six. A composition changes only what the view shows.
  const struct {
    InputEvent::Kind kind;
    std::string input, text, shown;
  } cases[] = {
      {InputEvent::Text, "小雨", "小雨", "小雨"},
      {InputEvent::Key, "Left", "小雨", "小雨"},
      {InputEvent::Composition, "shi", "小雨", "小shi雨"},
      {InputEvent::Text, "時\n", "小時 雨", "小時 雨"},
      {InputEvent::Key, "Backspace", "小時雨", "小時雨"},
      {InputEvent::Key, "Home", "小時雨", "小時雨"},
      {InputEvent::Key, "Delete", "時雨", "時雨"},
      {InputEvent::Key, "Shift+End", "時雨", "時雨"},
      {InputEvent::Text, "<br>1234", "<br>12", "<br>12"},
      {InputEvent::Key, "Ctrl+A", "<br>12", "<br>12"},
      {InputEvent::Text, "\xff\x01港👑", "港", "港"},
      {InputEvent::Key, "Backspace", "", ""},
      {InputEvent::Key, "Backspace", "", ""},
  };
  for (const auto& c : cases) {
    Do(c.kind, c.input, 2);
    EXPECT_EQ(field->text, c.text) << c.input;
    EXPECT_EQ(field->view->text, c.shown) << c.input;
  }
  EXPECT_TRUE(field->view->isPlain);
}

TEST_F(InputFieldTest, TellsWhatHappenedToIt) {
  Tap({0, 0});
  Do(InputEvent::Text, "a");
  Do(InputEvent::Key, "Left");
  Do(InputEvent::Key, "Return");
  // Moving the caret sends no event. Return ends the writing, so the b below has no effect.
  EXPECT_EQ(events, "changed ended ");
  Do(InputEvent::Text, "b");
  EXPECT_EQ(field->text, "a");

  events.clear();
  field->isSecret = true;
  Tap({0, 0});
  Do(InputEvent::Text, "港");
  // One dot stands for each character, not for each byte: a港 has two characters in four bytes.
  EXPECT_EQ(field->view->text, "●●");
  // The field reaches 100 to each side of the center, so a tap at 300 is outside and ends the
  // writing.
  Tap({300, 0});
  EXPECT_EQ(events, "changed ended ");

  field->isReadOnly = true;
  Tap({0, 0});
  Do(InputEvent::Text, "c");
  EXPECT_EQ(field->text, "a港");
}

TEST_F(InputFieldTest, TakesOnlyWhatItAccepts) {
  const auto style = field->Object()->Add<FieldStyle>();
  Tap({0, 0});
  style->accepts = FieldStyle::Digits;
  Do(InputEvent::Text, "12 3-a港4");
  EXPECT_EQ(field->text, "1234");
  style->accepts = FieldStyle::Alphanumeric;
  Do(InputEvent::Text, " Ab_{");
  EXPECT_EQ(field->text, "1234Ab");
}

TEST_F(InputFieldTest, ShowsItsState) {
  const auto face = field->Object()->Add<Image>();
  const Color rest{1, 0, 0, 1}, writing{0, 1, 0, 1}, off{0, 0, 1, 1};
  field->Object()->Add<FieldStyle>()->states = {{rest, {}}, {writing, {}}, {kWhite, {}}, {off, {}}};
  const auto seen = [&] {
    World::Step();
    return face->color;
  };
  EXPECT_EQ(seen(), rest);
  Tap({0, 0});
  EXPECT_EQ(seen(), writing);
  field->isTouchable = false;
  EXPECT_EQ(seen(), off);
}

TEST_F(InputFieldTest, ShowsTagsAsTheyAreWhileSomebodyTypes) {
  field->Object()->Add<FieldStyle>()->isRich = true;
  World::Step();
  EXPECT_FALSE(field->view->isPlain);
  Tap({0, 0});
  World::Step();
  EXPECT_TRUE(field->view->isPlain);
}

TEST_F(InputFieldTest, TakesWhatAListenerWrites) {
  field->Changed.Add(field, [this] { field->text = "no"; });
  Tap({0, 0});
  Do(InputEvent::Text, "much longer");
  EXPECT_EQ(field->view->text, "no");
  Do(InputEvent::Text, "!");
  EXPECT_EQ(field->text, "no");
}

TEST_F(InputFieldTest, PutsTheCaretUnderTheFingerAndKeepsItInSight) {
  field->view->size = 20;
  field->text = "一二三四五";
  World::Step();
  // Each character is 20 wide and the field begins at -100, so 41 lies just behind the second
  // character.
  Tap({-100 + 41, 0});
  Do(InputEvent::Text, "x");
  EXPECT_EQ(field->text, "一二x三四五");
  const float home = field->view->Object()->localPosition.x;
  Do(InputEvent::Key, "End");
  Do(InputEvent::Text, "六七八九十一二三四五");
  // The text is now wider than the field, so the view has moved left by the excess over 200, which
  // keeps the caret at the end visible.
  EXPECT_NEAR(field->view->Object()->localPosition.x, home + 200 - field->view->WantedSize().x, 0.1f);
  Do(InputEvent::Key, "Home");
  EXPECT_EQ(field->view->Object()->localPosition.x, home);
}

TEST_F(InputFieldTest, MayVanishWhileItIsWrittenIn) {
  Tap({0, 0});
  Do(InputEvent::Text, "a");
  field->Object()->Destroy();
  // Nothing is compared: the step only has to survive input after the field is gone.
  Do(InputEvent::Text, "b");
}
}  // namespace
