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

TextLayout& Text::Signs() const {
  uint32_t effects = 0;
  const Ref<TextEffects> all = Object()->Get<TextEffects>();
  if (all)
    for (const TextEffects::Effect effect : all->effects) effects |= 1u << effect;
  const Id its = Has(effects, TextEffects::Bold) ? Id("Bold") : font;
  TextLook look{text, isPlain, its, language, size, smallest, lineHeight, spacing, wraps, effects, Fonts::stamp};
  look.isBalanced = align == Center;
  if (all) look.isKerned = all->isKerned;
  if (all) look.paragraphSpacing = all->paragraphSpacing;
  if (!laid_ || !laid_->IsFor(look)) laid_ = std::make_shared<TextLayout>(look);
  return *laid_;
}
const TextLayout& Text::Laid() const {
  TextLayout& laid = Signs();
  const vec2 room = laid.HasLimits() ? Object()->Area().size : vec2(0);
  laid.Fill(verticalAlign == Baseline ? vec2(room.x, 1e9f) : room);
  return laid;
}
vec2 Text::WantedSize(float width) const { return Signs().Wanted(width); }
int Text::Count() const { return int(Signs().signs.size()); }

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
}  // namespace

void Text::Build(Shape& shape) {
  const TextLayout& laid = Laid();
  const FontDocument::Style& style = Fonts::Style(preset);
  const float width = outline > 0 ? outline : style.outline;
  const Color fill = color * style.color;
  const uint32_t own = Shape::Pack(fill),
                 around = Shape::Pack((outline > 0 ? outlineColor : style.outlineColor) * vec4(1, 1, 1, fill.a));
  const Rect area = Object()->Area();
  const float pixels = shape.pixels;
  const size_t end = shown < 0 ? laid.signs.size() : std::min(size_t(shown), laid.signs.size());

  using enum TextEffects::Effect;
  using enum TextEffects::Span;
  using enum TextEffects::Overflow;
  const uint32_t effects = laid.Effects();
  const auto has = [&](TextEffects::Effect effect) { return Has(effects, effect); };
  const Ref<TextEffects> its = Object()->Get<TextEffects>();
  static const TextEffects usual;
  const TextEffects& how = its ? *its : usual;
  const std::vector<Color>& gradient = how.gradient;
  const Excerpt excerpt(laid, how, area.size.y);
  const float lift = has(SuperScript) ? 0.6f : has(SubScript) ? -0.2f : 0;  // times the size of the characters
  const float lean = has(Italic) ? 0.2f : 0;
  static std::vector<Quad> quads;
  static std::vector<Rect> strokes;  // through and below the characters
  quads.clear();
  strokes.clear();
  const auto put = [&](const FontSign& font, vec2 at, float signSize, uint32_t color, const Rect& span) {
    const auto [x, y] = std::pair(at.x, at.y);
    Quad quad{nullptr, at, 0, color, lean, y, span};
    if (pixels > 0 && signSize * pixels <= Glyphs::kExactUpTo + 0.01f) {
      // Characters stand on whole pixels. Narrow ones use quarters of a pixel, because their gaps would look uneven
      // otherwise.
      const float steps = font.advance > 0.9f ? 1 : 4;
      const float place = std::round(x * pixels * steps) / steps, whole = std::floor(place);
      quad.glyph = &Glyphs::Exact(font, signSize * pixels, place - whole, width > 0);
      quad.corner = vec2(whole, std::round(y * pixels)) / pixels;
      quad.texel = 1 / pixels;
    } else {
      quad.glyph = &Glyphs::Shared(font, signSize > 48, width > 0);
      quad.texel = signSize / quad.glyph->size;
    }
    quad.corner += vec2(quad.glyph->left, quad.glyph->top) * quad.texel;
    if (quad.glyph->page) quads.push_back(quad);
  };
  for (size_t number = excerpt.begin; number < excerpt.end; ++number) {
    const TextLayout::Line& line = laid.lines[number];
    vec2 begin = laid.Begin(line, area, vec2(align, verticalAlign) / 2.f);
    begin.y += excerpt.top + (excerpt.height - laid.size.y) * float(verticalAlign) / 2;
    if (verticalAlign == Baseline) begin.y = area.Max().y - (line.baseline - laid.lines[0].baseline) * laid.scale;
    const bool isLast = number + 1 == excerpt.end && excerpt.end < laid.lines.size();
    const bool isTooLong = line.width * laid.scale > area.size.x + 0.01f;
    const bool isCut = (isLast || isTooLong) && (how.overflow == Ellipsis || how.overflow == Truncates);
    const FontSign dots =
        isCut && how.overflow == Ellipsis ? Fonts::Find(has(Bold) ? Id("Bold") : font, language, U'…') : FontSign();
    if (isCut && isTooLong) begin.x = area.min.x;
    Rect span;
    if (how.across != Character) span.min.x = begin.x, span.size.x = line.width * laid.scale;
    if (how.across == Paragraph) span.min.x = area.min.x, span.size.x = area.size.x;
    if (how.down == Line) span.min.y = begin.y - 0.2f * size, span.size.y = size;
    if (how.down == Paragraph) span.min.y = area.min.y, span.size.y = area.size.y;
    float reached = 0, signSize = size * laid.scale;
    for (size_t i = line.begin; i < std::min(line.end, end); ++i) {
      const TextLayout::Sign& sign = laid.signs[i];
      signSize = sign.size * laid.scale;
      const float right = (sign.x + sign.advance) * laid.scale;
      if (isCut && right + dots.advance * signSize > area.size.x + 0.01f) break;
      put(sign.font, begin + vec2(sign.x * laid.scale, lift * signSize), signSize,
          sign.color ? WithAlpha(sign.color, fill.a) : own, span);
      reached = right;
    }
    if (dots.face) put(dots, begin + vec2(reached, lift * signSize), signSize, own, span);
    if (line.begin >= std::min(line.end, end)) continue;
    const TextLayout::Sign& last = laid.signs[std::min(line.end, end) - 1];
    const float unit = last.size * laid.scale, length = (last.x + last.advance) * laid.scale;
    for (const auto& [effect, height] : {std::pair(Underline, -0.16f), {Strikethrough, 0.3f}})
      if (has(effect)) strokes.push_back({begin + vec2(0, (lift + height) * unit), {length, unit / 16}});
  }
  std::stable_sort(quads.begin(), quads.end(),
                   [](const Quad& a, const Quad& b) { return a.glyph->page < b.glyph->page; });
  const auto add = [&](bool isOutline) {
    uint32_t page = 0;
    for (const Quad& quad : quads) {
      if (std::exchange(page, quad.glyph->page) != quad.glyph->page) shape.Use(Glyphs::Page(page), true);
      if (isOutline) Add(shape, quad, around, around, width, {});
      else Add(shape, quad, quad.color, 0, 0, gradient);
    }
  };
  if (width > 0) add(true);  // all outlines come first, so that none covers the character beside it
  add(false);
  if (!strokes.empty()) shape.Use(nullptr);
  for (const Rect& stroke : strokes) shape.AddRect(stroke, {}, fill);
}
}  // namespace engine
