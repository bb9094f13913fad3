// Actions for texts and input fields. Objects without a text are ignored.
#include "engine/canvas.h"
#include "engine/format.h"
#include "engine/machine.h"
#include "game/framework/words.h"

namespace VX {
static void Show(const Ref<GameObject>& object, const std::string& shown) {
  if (const Ref<Text> text = object ? object->Get<Text>() : nullptr) text->text = shown;
}
// The format "000" means "{0:000}". Without a format the plain number is shown.
static std::string Show(const auto& number, const std::string& format) {
  return Format(format.empty() ? "{0}" : "{0:" + format + "}", number);
}

ACTION(VXE_SdfTextUiSetText, Ref<GameObject> SdfTextObject, const std::string& text) { Show(SdfTextObject, text); }
ACTION(VXE_SdfTextUiSetTextByInt, Ref<GameObject> SdfTextObject, int intVariable, const std::string& format) {
  Show(SdfTextObject, Show(intVariable, format));
}
ACTION(VXE_SdfTextUiSetTextByFloat, Ref<GameObject> SdfTextObject, float floatVariable, const std::string& format) {
  Show(SdfTextObject, Show(floatVariable, format));
}
// The variables replace {0}, {1} and so on.
ACTION(VXE_SdfTextUiSetTextByStringFormat, Ref<GameObject> SdfTextObject, const std::string& format,
       const std::vector<AnyValue>& variables) {
  std::vector<Value> values;
  for (const AnyValue& variable : variables) values.push_back(*variable);
  std::vector<FormatArg> arguments;
  for (const Value& value : values) {
    const Type::Kind kind = value.IsNone() ? Type::Any : value.GetType()->kind;
    if (kind == Type::Text) arguments.emplace_back(*static_cast<const std::string*>(value.Data()));
    else if (kind == Type::Real) arguments.emplace_back(value.As<double>());
    else if (kind == Type::Whole) arguments.emplace_back(value.As<int64_t>());
    else arguments.emplace_back(kind == Type::Bool ? value.As<bool>() ? "True" : "False" : "");
  }
  Show(SdfTextObject, FormatArgs(format, arguments.data(), arguments.size()));
}
// With `enableAutoSizing` the text shrinks until it fits.
ACTION(VXE_SdfTextUiSetFontSize, Ref<GameObject> SdfTextObject, float fontSize, bool enableAutoSizing,
       float fontSizeMax, float fontSizeMin) {
  const Ref<Text> text = SdfTextObject ? SdfTextObject->Get<Text>() : nullptr;
  if (!text) return;
  text->size = enableAutoSizing ? fontSizeMax : fontSize;
  text->smallest = enableAutoSizing ? fontSizeMin : 0;
}
ACTION(VXE_SdfTextUiSetFontColor, Ref<GameObject> SdfTextObject, Color color) {
  if (const Ref<Text> text = SdfTextObject ? SdfTextObject->Get<Text>() : nullptr) text->color = color;
}

// ---- input fields

static Ref<InputField> FieldOn(const Ref<GameObject>& object) {
  const Ref<InputField> field = object ? object->Get<InputField>() : nullptr;
  Assert(field, "there is no InputField");
  return field;
}
STAYING_ACTION(VXE_SdfTextUiInputFieldEventHandling, Ref<GameObject> SdfTextObject_InputField, EventName onEndEdit,
               EventName onValueChanged, Out<std::string> TextValue) {
  const Ref<InputField> field = FieldOn(SdfTextObject_InputField);
  if (!field) return;
  const auto tell = [=, this](Id event) {
    return [=, this] {
      TextValue = field->text;
      Send(event);
    };
  };
  if (onEndEdit) field->Ended.Add(this, tell(onEndEdit));
  if (onValueChanged) field->Changed.Add(this, tell(onValueChanged));
}
ACTION(VXE_SdfTextUiInputFieldSetText, Ref<GameObject> SdfTextObject_InputField, const std::string& text) {
  if (const auto field = FieldOn(SdfTextObject_InputField)) field->text = text;
}
ACTION(VXE_SdfTextUiInputFieldGetText, Ref<GameObject> SdfTextObject_InputField, std::string& text) {
  const auto field = FieldOn(SdfTextObject_InputField);
  text = field ? field->text : "";
}
ACTION(VXE_SdfTextUiInputFieldSetInteractive, Ref<GameObject> SdfTextObject_InputField, bool interactive) {
  if (const auto field = FieldOn(SdfTextObject_InputField)) field->isTouchable = interactive;
}
ACTION(VXE_SdfTextUiInputFieldSetReadOnly, Ref<GameObject> SdfTextObject_InputField, bool readOnly) {
  if (const auto field = FieldOn(SdfTextObject_InputField)) field->isReadOnly = readOnly;
}
ACTION(VXE_SdfTextUiInputFieldSetCharacterLimit, Ref<GameObject> SdfTextObject_InputField, int characterLimit) {
  if (const auto field = FieldOn(SdfTextObject_InputField)) field->limit = characterLimit;
}
ACTION(VXE_SdfTextUiInputFieldSetCaretColor, Ref<GameObject> SdfTextObject_InputField, Color caretColor) {
  if (const auto field = FieldOn(SdfTextObject_InputField)) field->caretColor = caretColor;
}
}  // namespace VX
