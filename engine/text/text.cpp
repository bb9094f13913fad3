#include <algorithm>
#include <cmath>

#include "engine/canvas.h"
#include "engine/format.h"
#include "engine/text/glyphs.h"
#include "engine/text/layout.h"
#include "engine/text/words.h"
#include "engine/world.h"

namespace engine {
REGISTER(Text)
REGISTER(TextEffects)

void Text::SetLanguage(Id language) {
  Words::Prepare(language);
  if (std::exchange(Fonts::language, language) == language) return;
  ++Fonts::stamp;
  for (const Ref<Text>& text : World::FindAll<Text>(Search::All)) text->Rebuild();
}

std::string (*Text::findMessage)(Id) = nullptr;
void Text::Say() {
  if (!message || !findMessage) return;
  said_ = findMessage(message);
  const std::vector<FormatArg> arguments(values.begin(), values.end());
  if (!values.empty()) said_ = FormatArgs(said_, arguments.data(), arguments.size());
  text = said_;
}
void Text::Say(MessageId newMessage, std::vector<std::string> newValues) {
  message = newMessage;
  values = std::move(newValues);
  Say();
}
void Text::SayAll() {
  for (const Ref<Text>& text : World::FindAll<Text>(Search::All))
    if (text->text == text->said_) text->Say();  // else somebody has written another one since
}

TextLayout& Text::Unbroken() const {
  uint32_t effects = 0;
  const Ref<TextEffects> all = Object()->Get<TextEffects>();
  if (all)
    for (const TextEffects::Effect effect : all->effects) effects |= 1u << effect;
  const Id its = Has(effects, TextEffects::Bold) ? Id("Bold") : font;
  TextSettings settings{text,       isPlain, its,   language, size,        smallest,
                        lineHeight, spacing, wraps, effects,  Fonts::stamp};
  settings.isBalanced = align == Center;
  if (all) settings.isKerned = all->isKerned;
  if (all) settings.paragraphSpacing = all->paragraphSpacing;
  if (!laid_ || !laid_->IsFor(settings)) laid_ = std::make_shared<TextLayout>(settings);
  return *laid_;
}
const TextLayout& Text::Laid() const {
  TextLayout& laid = Unbroken();
  const vec2 room = laid.HasLimits() ? Object()->Area().size : vec2(0);
  laid.Fill(verticalAlign == Baseline ? vec2(room.x, 1e9f) : room);
  return laid;
}
vec2 Text::WantedSize(float width) const { return Unbroken().Wanted(width); }
int Text::Count() const { return int(Unbroken().characters.size()); }

static uint32_t WithAlpha(uint32_t color, float alpha) {
  return (color & 0xffffff) | uint32_t(float(color >> 24) * Clamp01(alpha) + 0.5f) << 24;
}

namespace {
struct Quad {
  const Glyph* glyph;
  vec2 corner;  // the upper left corner
  float texel;  // the size of a texel in canvas units
  uint32_t color;
  float lean = 0;  // how far its upper edge is moved to the right, for each unit above the baseline
  float baseline = 0;
  Rect span{};  // of the gradient; an empty side is that of the character
};
uint32_t Mixed(uint32_t color, const Color& with) {
  const Color own(color & 0xff, color >> 8 & 0xff, color >> 16 & 0xff, color >> 24);
  return Shape::Pack(own / 255.f * with);
}
// `gradient`: see TextEffects. It can be empty.
void Add(Shape& shape, const Quad& quad, uint32_t color, uint32_t outlineColor, float outline,
         std::span<const Color> gradient) {
  const Glyph& glyph = *quad.glyph;
  const float most = float(glyph.spread) - 0.5f;
  const vec2 field(2 * glyph.spread, std::min(outline / quad.texel, most) / float(2 * glyph.spread));
  const auto first = uint32_t(shape.corners.size());
  for (const vec2 at : {vec2(0, 0), vec2(1, 0), vec2(1, 1), vec2(0, 1)}) {
    const vec2 texels = at * vec2(glyph.width, glyph.height);
    vec2 place = quad.corner + vec2(texels.x, -texels.y) * quad.texel;
    place.x += (place.y - quad.baseline) * quad.lean;
    uint32_t its = color;
    if (gradient.size() >= 4) {
      vec2 share = at;
      if (quad.span.size.x > 0) share.x = Clamp01((place.x - quad.span.min.x) / quad.span.size.x);
      if (quad.span.size.y > 0) share.y = Clamp01((quad.span.Max().y - place.y) / quad.span.size.y);
      const Color upper = glm::mix(gradient[0], gradient[1], share.x),
                  lower = glm::mix(gradient[2], gradient[3], share.x);
      its = Mixed(color, glm::mix(upper, lower, share.y));
    }
    shape.corners.push_back({vec3(place, 0), (vec2(glyph.x, glyph.y) + texels) / vec2(Glyphs::kWide, Glyphs::kHigh),
                             its, outlineColor, field});
  }
  shape.AddTriangle(first, first + 1, first + 2);
  shape.AddTriangle(first, first + 2, first + 3);
}
// The lines that are shown of a text that may be larger than its rectangle.
struct Excerpt {
  size_t begin = 0, end;
  float top = 0, height;  // in canvas units
  Excerpt(const TextLayout& laid, const TextEffects& how, float room) : end(laid.lines.size()), height(laid.size.y) {
    if (how.overflow == TextEffects::Overflows) return;
    const auto heightOf = [&](size_t line) { return laid.lines[line].height * laid.scale; };
    const size_t all = end;
    for (int page = how.overflow == TextEffects::Pages ? how.page : 1;; --page) {
      end = begin;
      height = 0;
      while (end < all && (end == begin || height + heightOf(end) <= room + 0.01f)) height += heightOf(end++);
      if (page <= 1 || end == all) return;
      top += height;
      begin = end;
    }
  }
};

// Places the characters of a text and draws them.
class Writer {
 public:
  Writer(const Text& text, const TextLayout& laid, const TextEffects& how, float pixels)
      : text_(text),
        laid_(laid),
        how_(how),
        area_(text.Object()->Area()),
        excerpt_(laid, how, area_.size.y),
        pixels_(pixels),
        end_(text.shown < 0 ? laid.characters.size() : std::min(size_t(text.shown), laid.characters.size())) {
    const FontDocument::Style& style = Fonts::Style(text.preset);
    const bool hasOutline = text.outline > 0;
    fill_ = text.color * style.color;
    outline_ = hasOutline ? text.outline : style.outline;
    outlineColor_ = Shape::Pack((hasOutline ? text.outlineColor : style.outlineColor) * vec4(1, 1, 1, fill_.a));
    lift_ = Has(TextEffects::SuperScript) ? 0.6f : Has(TextEffects::SubScript) ? -0.2f : 0;
    quads_.clear();
    strokes_.clear();
  }
  void Write(Shape& shape) {
    for (size_t line = excerpt_.begin; line < excerpt_.end; ++line) Place(line);
    const auto isBefore = [](const Quad& a, const Quad& b) { return a.glyph->page < b.glyph->page; };
    if (!std::is_sorted(quads_.begin(), quads_.end(), isBefore))  // few texts need it, and it allocates memory
      std::stable_sort(quads_.begin(), quads_.end(), isBefore);
    if (outline_ > 0) Draw(shape, true);  // all outlines come first, so that none covers the character beside it
    Draw(shape, false);
    if (!strokes_.empty()) shape.Use(nullptr);
    for (const Rect& stroke : strokes_) shape.AddRect(stroke, {}, fill_);
  }

 private:
  bool Has(TextEffects::Effect effect) const { return engine::Has(laid_.Effects(), effect); }

  vec2 BeginOf(const TextLayout::Line& line) const {
    vec2 begin = laid_.Begin(line, area_, vec2(text_.align, text_.verticalAlign) / 2.f);
    begin.y += excerpt_.top + (excerpt_.height - laid_.size.y) * float(text_.verticalAlign) / 2;
    if (text_.verticalAlign == Text::Baseline)
      begin.y = area_.Max().y - (line.baseline - laid_.lines[0].baseline) * laid_.scale;
    return begin;
  }
  Rect SpanOfGradient(const TextLayout::Line& line, vec2 begin) const {
    using enum TextEffects::Span;
    Rect span;
    if (how_.across != Character) span.min.x = begin.x, span.size.x = line.width * laid_.scale;
    if (how_.across == Paragraph) span.min.x = area_.min.x, span.size.x = area_.size.x;
    if (how_.down == Line) span.min.y = begin.y - 0.2f * text_.size, span.size.y = text_.size;
    if (how_.down == Paragraph) span.min.y = area_.min.y, span.size.y = area_.size.y;
    return span;
  }
  void Place(size_t number) {
    const TextLayout::Line& line = laid_.lines[number];
    const bool isLast = number + 1 == excerpt_.end && excerpt_.end < laid_.lines.size();
    const bool isTooLong = line.width * laid_.scale > area_.size.x + 0.01f,
               hasDots = how_.overflow == TextEffects::Ellipsis;
    const bool isCut = (isLast || isTooLong) && (hasDots || how_.overflow == TextEffects::Truncates);
    const FontGlyph dots = isCut && hasDots
                               ? Fonts::Find(Has(TextEffects::Bold) ? Id("Bold") : text_.font, text_.language, U'…')
                               : FontGlyph();
    vec2 begin = BeginOf(line);
    if (isCut && isTooLong) begin.x = area_.min.x;
    const Rect span = SpanOfGradient(line, begin);
    const uint32_t own = Shape::Pack(fill_);
    const size_t end = std::min(line.end, end_);
    float reached = 0, size = text_.size * laid_.scale;
    for (size_t i = line.begin; i < end; ++i) {
      const TextLayout::Character& character = laid_.characters[i];
      size = character.size * laid_.scale;
      const float right = (character.x + character.advance) * laid_.scale;
      if (isCut && right + dots.advance * size > area_.size.x + 0.01f) break;
      Place(character.font, begin + vec2(character.x * laid_.scale, lift_ * size), size,
            character.color ? WithAlpha(character.color, fill_.a) : own, span);
      reached = right;
    }
    if (dots.face) Place(dots, begin + vec2(reached, lift_ * size), size, own, span);
    if (line.begin >= end) return;
    const TextLayout::Character& last = laid_.characters[end - 1];
    const float unit = last.size * laid_.scale, length = (last.x + last.advance) * laid_.scale;
    for (const auto& [effect, height] : {std::pair(TextEffects::Underline, -0.16f), {TextEffects::Strikethrough, 0.3f}})
      if (Has(effect)) strokes_.push_back({begin + vec2(0, (lift_ + height) * unit), {length, unit / 16}});
  }
  void Place(const FontGlyph& font, vec2 at, float size, uint32_t color, const Rect& span) {
    Quad quad{nullptr, at, 0, color, Has(TextEffects::Italic) ? 0.2f : 0, at.y, span};
    if (pixels_ > 0 && size * pixels_ <= Glyphs::kExactUpTo + 0.01f) {
      // Characters stand on whole pixels. Narrow ones use quarters of a pixel, because their gaps would look uneven
      // otherwise.
      const float steps = font.advance > 0.9f ? 1 : 4;
      const float place = std::round(at.x * pixels_ * steps) / steps, whole = std::floor(place);
      quad.glyph = &Glyphs::Exact(font, size * pixels_, place - whole, outline_ > 0);
      quad.corner = vec2(whole, std::round(at.y * pixels_)) / pixels_;
      quad.texel = 1 / pixels_;
    } else {
      quad.glyph = &Glyphs::Shared(font, size > 48, outline_ > 0);
      quad.texel = size / quad.glyph->size;
    }
    quad.corner += vec2(quad.glyph->left, quad.glyph->top) * quad.texel;
    if (quad.glyph->page) quads_.push_back(quad);
  }
  void Draw(Shape& shape, bool isOutline) const {
    uint32_t page = 0;
    for (const Quad& quad : quads_) {
      if (std::exchange(page, quad.glyph->page) != quad.glyph->page) shape.Use(Glyphs::Page(page), true);
      if (isOutline) Add(shape, quad, outlineColor_, outlineColor_, outline_, {});
      else Add(shape, quad, quad.color, 0, 0, how_.gradient);
    }
  }

  const Text& text_;
  const TextLayout& laid_;
  const TextEffects& how_;
  const Rect area_;
  const Excerpt excerpt_;
  const float pixels_;  // see Shape
  const size_t end_;    // of the characters that are shown
  Color fill_;
  float outline_ = 0;
  uint32_t outlineColor_ = 0;
  float lift_ = 0;                           // above the baseline, times the size of the characters
  static inline std::vector<Quad> quads_;    // texts are drawn one after another, and use the same memory
  static inline std::vector<Rect> strokes_;  // through and below the characters
};
}  // namespace

void Text::Build(Shape& shape) {
  static const TextEffects usual;
  const Ref<TextEffects> its = Object()->Get<TextEffects>();
  Writer(*this, Laid(), its ? *its : usual, shape.pixels).Write(shape);
}
}  // namespace engine
