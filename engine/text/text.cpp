#include <algorithm>
#include <cmath>

#include "engine/canvas.h"
#include "engine/format.h"
#include "engine/text/glyphs.h"
#include "engine/text/layout.h"
#include "engine/world.h"

namespace engine {
REGISTER(Text)
REGISTER(TextEffects)

void Text::SetLanguage(Id language) {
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
  if (const Ref<TextEffects> all = Object()->Get<TextEffects>())
    for (const TextEffects::Effect effect : all->effects) effects |= 1u << effect;
  const Id its = Has(effects, TextEffects::Bold) ? Id("Bold") : font;
  const TextLook look{text, isPlain, its, language, size, smallest, lineHeight, spacing, wraps, effects, Fonts::stamp};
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
    const uint32_t its = gradient.size() < 4 ? color : Mixed(color, gradient[size_t(at.x + 2 * at.y)]);
    shape.corners.push_back({vec3(place, 0), (vec2(glyph.x, glyph.y) + texels) / vec2(Glyphs::kWide, Glyphs::kHigh),
                             its, outlineColor, field});
  }
  shape.AddTriangle(first, first + 1, first + 2);
  shape.AddTriangle(first, first + 2, first + 3);
}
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
  const uint32_t effects = laid.Effects();
  const auto has = [&](TextEffects::Effect effect) { return Has(effects, effect); };
  const Ref<TextEffects> its = Object()->Get<TextEffects>();
  const std::vector<Color> gradient = its ? its->gradient : std::vector<Color>();
  const float lift = has(SuperScript) ? 0.6f : has(SubScript) ? -0.2f : 0;  // times the size of the characters
  const float lean = has(Italic) ? 0.2f : 0;
  static std::vector<Quad> quads;
  static std::vector<Rect> strokes;  // through and below the characters
  quads.clear();
  strokes.clear();
  for (const TextLayout::Line& line : laid.lines) {
    vec2 begin = laid.Begin(line, area, vec2(align, verticalAlign) / 2.f);
    if (verticalAlign == Baseline) begin.y = area.Max().y - (line.baseline - laid.lines[0].baseline) * laid.scale;
    for (size_t i = line.begin; i < std::min(line.end, end); ++i) {
      const TextLayout::Sign& sign = laid.signs[i];
      const float x = begin.x + sign.x * laid.scale, signSize = sign.size * laid.scale;
      const float y = begin.y + lift * signSize;
      Quad quad{nullptr, {x, y}, 0, sign.color ? WithAlpha(sign.color, fill.a) : own, lean, y};
      if (pixels > 0 && signSize * pixels <= Glyphs::kExactUpTo + 0.01f) {
        // Characters stand on whole pixels. Narrow ones use quarters of a pixel, because their gaps would look uneven
        // otherwise.
        const float steps = sign.font.advance > 0.9f ? 1 : 4;
        const float at = std::round(x * pixels * steps) / steps, whole = std::floor(at);
        quad.glyph = &Glyphs::Exact(sign.font, signSize * pixels, at - whole, width > 0);
        quad.corner = vec2(whole, std::round(y * pixels)) / pixels;
        quad.texel = 1 / pixels;
      } else {
        quad.glyph = &Glyphs::Shared(sign.font, signSize > 48, width > 0);
        quad.texel = signSize / quad.glyph->size;
      }
      quad.corner += vec2(quad.glyph->left, quad.glyph->top) * quad.texel;
      if (quad.glyph->page) quads.push_back(quad);
    }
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
