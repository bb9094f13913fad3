#include <algorithm>
#include <cmath>

#include "engine/animator.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/frame.h"
#include "engine/platform/typing.h"
#include "engine/text/fonts.h"
#include "engine/text/layout.h"
#include "engine/text_style.h"
#include "engine/utf8.h"

namespace engine {
REGISTER(InputField)
REGISTER(FieldStyle)

namespace {
constexpr std::string_view kDot = "●";  // replaces each character of a password

// The position after the character at `at`, including invisible characters that belong to it.
size_t Next(std::string_view text, size_t at) {
  if (at >= text.size()) return text.size();
  NextCharacter(text, at);
  for (size_t behind = at; at < text.size(); at = behind)
    if (!IsUnseen(NextCharacter(text, behind))) break;
  return at;
}
size_t Previous(std::string_view text, size_t at) {
  size_t previous = 0;
  for (size_t next = 0; next < at; next = Next(text, next)) previous = next;
  return previous;
}
int CountCharacters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); at = Next(text, at)) ++count;
  return count;
}
}  // namespace

// The state of a field while the player types. All positions are byte offsets between two characters.
struct Editor : Thing, Typist {
  explicit Editor(InputField& its) : field(its), home(its.view ? its.view->Object()->localPosition : vec3(0)) {}

  InputField& field;
  size_t caret = 0, anchor = 0;  // the text between them is selected
  std::string composition;       // the text that is being composed; inserted at the caret
  size_t cursor = 0;             // the caret within the composition
  vec3 home;                     // the original position of the view, which scrolls to keep the caret visible
  Rect pixels;                   // the rectangle that was passed to StartTyping
  double touched = Now.real;     // the last input, after which the caret stays visible for a moment
  bool isCaretSeen = true;

  size_t From() const { return std::min(caret, anchor); }
  size_t To() const { return std::max(caret, anchor); }
  void MoveTo(size_t place, bool selects = false) {
    caret = place;
    if (!selects) anchor = place;
    touched = Now.real;
    field.Rebuild();
  }
  // The game may have changed the text in the meantime.
  void KeepPlaces() {
    const std::string& text = field.text;
    for (size_t* place : {&caret, &anchor})
      if (*place > text.size() || (*place < text.size() && (uint8_t(text[*place]) & 0xc0) == 0x80))
        *place = text.size();
  }
  void Erase(size_t from, size_t to) {
    field.text.erase(from, to - from);
    MoveTo(from);
  }

  bool Takes(char32_t c) const {
    const Ref<FieldStyle> style = field.Object()->Get<FieldStyle>();
    if (!style || style->accepts == FieldStyle::Everything || (c >= '0' && c <= '9')) return true;
    return style->accepts == FieldStyle::Alphanumeric && (c | 32) >= 'a' && (c | 32) <= 'z';
  }
  // Without emoji in the fonts, all players would see a box in the place of one.
  bool IsShown(char32_t c) const {
    return !IsUnseen(c) && (!field.view || Fonts::Find(field.view->font, field.view->language, c).glyph);
  }
  void OnText(std::string_view typed) override {
    composition.clear();
    Erase(From(), To());
    int room = field.limit > 0 ? field.limit - CountCharacters(field.text) : int(typed.size());
    std::string taken;
    for (size_t at = 0, end = 0; at < typed.size() && room > 0; at = end) {
      end = Next(typed, at);
      size_t behind = at;
      const char32_t c = NextCharacter(typed, behind);
      const bool isBreak = c == '\n' || c == '\t', isBroken = c == 0xfffd;
      if (!Takes(c) || isBroken || !(isBreak || IsShown(c))) continue;
      if (isBreak) taken += c == '\n' && field.view && field.view->wraps ? '\n' : ' ';
      else taken += typed.substr(at, end - at);
      --room;
    }
    field.text.insert(caret, taken);
    MoveTo(caret + taken.size());
  }
  void OnComposition(std::string_view text, int place) override {
    if (!text.empty()) Erase(From(), To());
    composition = text;
    cursor = 0;
    for (int i = 0; i < place; ++i) cursor = Next(composition, cursor);
    MoveTo(caret);
  }
  void OnKey(std::string_view key) override {
    const std::string& text = field.text;
    const bool selects = key.starts_with("Shift+");
    if (selects) key.remove_prefix(6);
    const bool isSelected = From() != To();
    if (key == "Left") MoveTo(isSelected && !selects ? From() : Previous(text, caret), selects);
    else if (key == "Right") MoveTo(isSelected && !selects ? To() : Next(text, caret), selects);
    else if (key == "Home") MoveTo(0, selects);
    else if (key == "End") MoveTo(text.size(), selects);
    else if (key == "Backspace") Erase(isSelected ? From() : Previous(text, caret), To());
    else if (key == "Delete") Erase(From(), isSelected ? To() : Next(text, caret));
    else if (key == "Return" && field.view && field.view->wraps) OnText("\n");
    else if (key == "Return" || key == "Escape") End(field);
    else if (key == "Ctrl+A") anchor = 0, MoveTo(text.size(), true);
    else if ((key == "Ctrl+C" || key == "Ctrl+X") && isSelected && !field.isSecret) {
      Device::Copy(text.substr(From(), To() - From()));
      if (key == "Ctrl+X") Erase(From(), To());
    }
  }

  static bool IsOpen(const InputField& field) { return field.editor_ != nullptr; }
  static void End(InputField& field) {
    if (!field.editor_) return;
    // Keeps it alive, because the caller may be the editor itself.
    const std::shared_ptr<Editor> ended = std::move(field.editor_);
    StopTyping();
    if (field.view) field.view->Object()->localPosition = ended->home;
    field.Rebuild();
    Show(field);
    field.Ended();
  }

  // Shows the text with the composition.
  static void Show(InputField& field) {
    if (field.known_ != field.text) {
      const bool isFirst = !field.known_;
      field.known_ = field.text;
      if (!isFirst) field.Changed();
    }
    if (field.editor_) field.editor_->KeepPlaces();
    if (!field.view) return;
    std::string shown = field.text;
    if (field.editor_) shown.insert(field.editor_->caret, field.editor_->composition);
    if (field.isSecret) {
      const int characters = CountCharacters(shown);
      shown.clear();
      for (int i = 0; i < characters; ++i) shown += kDot;
    }
    const Ref<FieldStyle> style = field.Object()->Get<FieldStyle>();
    field.view->isPlain = field.editor_ || !style || !style->isRich;
    if (field.view->text != shown) field.view->text = shown;
  }

  // Converts a position in the text to one in the visible text.
  size_t Shown(std::string_view part) const {
    return field.isSecret ? size_t(CountCharacters(part)) * kDot.size() : part.size();
  }
  size_t InView(size_t place) const {
    const std::string_view text = field.text;
    return Shown(text.substr(0, place)) + (place > caret ? Shown(composition) : 0);
  }
  size_t CaretInView() const { return InView(caret) + Shown(std::string_view(composition).substr(0, cursor)); }

  // Calls `take` with the left and the right end of the visible text between two positions, for each line, on its
  // baseline and in the view's units.
  template <class Take> void EachPiece(size_t from, size_t to, Take take) const {
    const Text& view = *field.view;
    const TextLayout& laid = view.Laid();
    const vec2 shares = vec2(view.align, view.verticalAlign) / 2.f;
    const auto characterAt = [&](size_t place) {
      return size_t(
          std::lower_bound(laid.characters.begin(), laid.characters.end(), place,
                           [](const TextLayout::Character& character, size_t at) { return character.begin < at; }) -
          laid.characters.begin());
    };
    const size_t first = characterAt(from), last = characterAt(to);
    for (const TextLayout::Line& line : laid.lines) {
      const bool isLast = &line == &laid.lines.back();
      if (last < line.begin || (first >= (isLast ? laid.characters.size() + 1 : (&line)[1].begin))) continue;
      const auto x = [&](size_t character) {
        if (character < line.end) return laid.characters[std::max(character, line.begin)].x;
        return line.end > line.begin ? laid.characters[line.end - 1].x + laid.characters[line.end - 1].advance : 0;
      };
      const vec2 begin = laid.Begin(line, view.Object()->Area(), shares);
      take(begin + vec2(x(first) * laid.scale, 0), begin + vec2(x(last) * laid.scale, 0));
    }
  }
  vec2 CaretPlace() const {
    vec2 place(0);
    EachPiece(CaretInView(), CaretInView(), [&](vec2 begin, vec2) { place = begin; });
    return place;
  }

  // The position between two characters that is nearest to the finger.
  size_t Under(const Touch& touch) const {
    if (!field.view) return field.text.size();
    const vec2 finger = touch.On(*field.view->Object());
    const float size = field.view->size * field.view->Laid().scale;
    size_t nearest = 0;
    float least = 1e9f;
    for (size_t at = 0;; at = Next(field.text, at)) {
      EachPiece(InView(at), InView(at), [&](vec2 place, vec2) {
        const float far = std::fabs(place.x - finger.x) + 100 * std::fabs(place.y + 0.36f * size - finger.y);
        if (far < least) least = far, nearest = at;
      });
      if (at >= field.text.size()) return nearest;
    }
  }

  // In each frame.
  void Follow() {
    if (field.view) ScrollToCaret(*field.view);
    if (const Rect now = Pixels(); now.min != pixels.min || now.size != pixels.size) {
      pixels = now;
      StartTyping(Ref<Typist>(this), pixels);
    }
    Blink();
  }
  void ScrollToCaret(const Text& view) const {
    GameObject& object = *view.Object();
    const Rect area = object.Area();
    const float at = CaretPlace().x, moved = object.localPosition.x - home.x;
    const bool fits = view.wraps || view.WantedSize().x <= area.size.x;
    const float shift = fits ? 0 : Clamp(moved, area.min.x - at, std::max(area.Max().x - at, area.min.x - at));
    object.localPosition = home + vec3(shift, 0, 0);
  }
  void Blink() {
    const Ref<FieldStyle> style = field.Object()->Get<FieldStyle>();
    const bool isSeen = std::fmod((Now.real - touched) * (style ? style->caretBlinkRate : 1), 1.) < 0.5;
    if (std::exchange(isCaretSeen, isSeen) != isSeen) field.Rebuild();
  }
  // The rectangle on the screen that keyboard and candidates must not cover.
  Rect Pixels() const {
    const Rect area = field.Object()->Area();
    Ref<GameObject> canvas = field.Object();
    for (Ref<GameObject> above = canvas; above; above = above->Parent())
      if (above->Get<Canvas>()) canvas = above;
    const auto seen = [&](vec2 corner) {
      return Canvas::UnitsToPixels(canvas->PointToLocal(field.Object()->PointToWorld(vec3(corner, 0))));
    };
    const vec2 from = seen(area.min);
    return {from, seen(area.Max()) - from};
  }
};

void InputField::OnDown(const Touch& touch) {
  if (editor_) editor_->MoveTo(editor_->Under(touch));
}
void InputField::OnDrag(const Touch& touch) {
  if (editor_) editor_->MoveTo(editor_->Under(touch), true);
}
void InputField::OnClick(const Touch& touch) {
  if (editor_) return;
  Edit();
  if (editor_) editor_->MoveTo(editor_->Under(touch));
}
void InputField::Edit() {
  if (editor_ || isReadOnly) return;
  Editor::Show(*this);
  editor_ = std::make_shared<Editor>(*this);
  editor_->MoveTo(text.size());
  editor_->Follow();
}

void InputField::LateUpdate() {
  if (editor_) {
    bool isElsewhere = isReadOnly;
    for (const Touch& touch : Touches())
      isElsewhere |= touch.phase == Touch::Began && !Object()->Area().Contains(touch.On(*Object()));
    if (isElsewhere) return Editor::End(*this);
  }
  Editor::Show(*this);
  if (editor_) editor_->Follow();
}
void InputField::OnDisable() { Editor::End(*this); }

void FieldStyle::LateUpdate() {
  const Ref<InputField> field = Object()->Get<InputField>();
  const Ref<Image> face = Object()->Get<Image>();
  if (!field || !face) return;
  const bool isPressed = std::ranges::any_of(
      Touches(), [&](const Touch& touch) { return Object()->Area().Contains(touch.On(*Object())); });
  const size_t state = !field->isTouchable ? 3 : isPressed ? 2 : Editor::IsOpen(*field) ? 1 : 0;
  if (state >= states.size()) return;
  if (transition == ColorAndSprite || transition == ColorTint) face->color = states[state].color;
  if (transition == ColorAndSprite || transition == SpriteSwap) face->standIn = states[state].sprite;
  if (std::exchange(shown_, state) == state || transition != Animation) return;
  if (const Ref<Animator> animator = Object()->Get<Animator>()) animator->Trigger(states[state].trigger);
}

void InputField::Build(Shape& shape) {
  if (!editor_ || !view) return;
  const float height = view->size * view->Laid().scale;
  const auto bar = [&](vec2 from, vec2 to, float low, float high, const Color& with) {
    const auto here = [&](vec2 place) {
      return vec2(Object()->PointToLocal(view->Object()->PointToWorld(vec3(place, 0))));
    };
    const vec2 corner = here(from + vec2(0, low * height));
    shape.AddRect({corner, here(to + vec2(0, high * height)) - corner}, {}, with);
  };
  shape.Use(nullptr);
  const Ref<FieldStyle> style = Object()->Get<FieldStyle>();
  const bool hasOwn = style && style->selectionColor.a > 0;
  const Color pale = hasOwn ? style->selectionColor : caretColor * vec4(1, 1, 1, 0.25f);
  editor_->EachPiece(editor_->InView(editor_->From()), editor_->InView(editor_->To()), [&](vec2 from, vec2 to) {
    if (from.x < to.x) bar(from, to, -0.17f, 0.9f, pale);
  });
  if (!editor_->composition.empty()) {
    const size_t begin = editor_->InView(editor_->caret);
    editor_->EachPiece(begin, begin + editor_->Shown(editor_->composition),
                       [&](vec2 from, vec2 to) { bar(from, to, -0.16f, -0.1f, caretColor); });
  }
  if (editor_->isCaretSeen) {
    const vec2 at = editor_->CaretPlace(), half(std::max(1.f, height / 32), 0);
    bar(at - half, at + half, -0.17f, 0.9f, caretColor);
  }
}
}  // namespace engine
