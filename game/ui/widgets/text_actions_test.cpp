#include "engine/machine.h"
#include "engine/text_style.h"
#include "game/framework/words.h"
#include "testing/canvas.h"

namespace VX {
namespace {
// A line of text, an input field and a machine that works on them.
class TextActions : public CanvasFixture {
 protected:
  void Run(const std::string& actions) {
    machine = Show<Machine>(R"({"name": "Screen", "size": [300, 100],
      "Machine": {
        "variables": {"language": null, "count": 7, "share": 0.5, "isNew": true, "name": "Mia", "typed": ""},
        "states": {"It": {"actions": [)" +
                            actions + R"(], "on": {"Typed": "Typed"}}, "Typed": {}}
      },
      "children": {
        "Line": {"size": [300, 50], "Text": {}},
        "Field": {"size": [300, 50], "InputField": {"view": "Written"}, "children": {"Written": {"Text": {}}}}
      }})");
    World::Step();
    line = machine->Object()->Child("Line")->Get<Text>();
  }
  Ref<Machine> machine;
  Ref<Text> line;
};

TEST_F(TextActions, WriteValuesOfEachSort) {
  const std::pair<const char*, const char*> cases[] = {
      {R"("VXE_SdfTextUiSetTextByInt": {"SdfTextObject": "Line", "intVariable": 7, "format": "000"})", "007"},
      {R"("VXE_SdfTextUiSetTextByInt": {"SdfTextObject": "Line", "intVariable": 1234, "format": ""})", "1234"},
      {R"("VXE_SdfTextUiSetTextByFloat": {"SdfTextObject": "Line", "floatVariable": 0.1})", "0.1"},
      {R"("VXE_SdfTextUiSetTextByStringFormat": {"SdfTextObject": "Line", "format": "{4} {0:00} {1} {2} {3}",
          "variables": [{"variable": "count"}, {"variable": "share"}, {"variable": "isNew"}, {"variable": "language"},
                        {"variable": "name"}]})",
       "Mia 07 0.5 True Taiwan"},
  };
  for (const auto& [action, text] : cases) {
    Run(R"({"LIVE_Const_GetLanguage": {"value": {"variable": "language"}}}, {)" + std::string(action) + "}");
    EXPECT_EQ(line->text, text) << action;
    machine->Object()->Destroy();
  }
}

TEST_F(TextActions, SetAllLeavesNothingOfBefore) {
  const std::string before = R"(
    {"VXE_SdfTextUiSetFontStyle": {"SdfTextObject": "Line", "fontStyleBold": true}},
    {"VXE_SdfTextUiSetFontColor": {"SdfTextObject": "Line", "colorGradient": true, "colorTopLeft": "black"}})";
  Run(before);
  const auto effects = line->Object()->Get<TextEffects>();
  EXPECT_EQ(effects->effects, std::vector{TextEffects::Bold});
  EXPECT_EQ(effects->gradient.size(), 4u);
  machine->Object()->Destroy();

  Run(before + R"(, {"VXE_SdfTextUiSetAll": {"SdfTextObject": "Line", "text": "Mia", "fontStyle": ["Underline"]}})");
  const auto now = line->Object()->Get<TextEffects>();
  EXPECT_EQ(now->effects, std::vector{TextEffects::Underline});
  EXPECT_TRUE(now->gradient.empty());
  EXPECT_EQ(line->text, "Mia");
  EXPECT_EQ(line->size, 36);
}

TEST_F(TextActions, TellWhatIsTypedIntoAField) {
  Run(R"({"VXE_SdfTextUiInputFieldEventHandling": {
    "SdfTextObject_InputField": "Field", "onValueChanged": "Typed", "TextValue": {"variable": "typed"}}})");
  machine->Object()->Child("Field")->Get<InputField>()->text = "rain";
  World::Step();
  EXPECT_EQ(machine->State().Text(), "Typed");
  EXPECT_EQ(machine->Get("typed").As<std::string>(), "rain");
}
}  // namespace
}  // namespace VX
