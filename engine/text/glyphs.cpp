#include "engine/text/glyphs.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <unordered_map>

#include "engine/canvas.h"
#include "engine/core/core.h"
#include "engine/render/textures/texture.h"
#include "engine/text/distance_field.h"
#include "engine/text/fonts.h"

namespace engine {
namespace {
// A page is divided into rows, and each row contains glyphs of a similar height.
struct GlyphRow {
  int y, height, end = 0;
};
struct GlyphPage {
  Own<Texture> texture;
  std::vector<uint8_t> pixels;
  std::vector<GlyphRow> rows;
  int newFrom = Glyphs::kHigh, newTo = 0;  // the rows of pixels that are not uploaded yet
  int64_t lastUse = 0;
  bool isLeaving = false;
};
// Never freed, because the textures must not be destroyed when the program ends.
auto& pages = *new std::map<uint32_t, GlyphPage>;
uint32_t lastPage = 0;

GlyphPage MakePage() {
  GlyphPage page;
  page.pixels.resize(size_t(Glyphs::kWide) * Glyphs::kHigh);
  page.texture = Texture::Make(Glyphs::kWide, Glyphs::kHigh, Pixels::R8, std::as_bytes(std::span(page.pixels)));
  return page;
}

struct GlyphKey {
  const Face* face;
  uint32_t glyph;
  int16_t size;  // both in quarters of a pixel
  int8_t shift;
  bool isExact;
  bool hasEdge;
  bool operator==(const GlyphKey&) const = default;
};
struct GlyphHash {
  size_t operator()(const GlyphKey& key) const {
    const uint64_t kind = uint64_t(key.size) << 8 | uint64_t(key.shift) << 2 | uint64_t(key.isExact) << 1 | key.hasEdge;
    return size_t(
        (uint64_t(key.glyph) << 32 ^ kind << 8 ^ reinterpret_cast<uintptr_t>(key.face)) * 0x9e3779b97f4a7c15 >> 16);
  }
};
std::unordered_map<GlyphKey, Glyph, GlyphHash> glyphs;

bool FindPlace(GlyphPage& page, Glyph& glyph) {
  const int height = (glyph.height + 3) / 4 * 4;
  const auto take = [&](GlyphRow& row) {
    glyph.x = row.end;
    glyph.y = row.y;
    row.end += glyph.width;
    return true;
  };
  for (GlyphRow& row : page.rows)
    if (row.height >= height && row.height <= height + 4 && row.end + glyph.width <= Glyphs::kWide) return take(row);
  const int y = page.rows.empty() ? 0 : page.rows.back().y + page.rows.back().height;
  if (y + height > Glyphs::kHigh) return false;
  return take(page.rows.emplace_back(GlyphRow{y, height}));
}

// Copies a glyph to a page. `from` is its first pixel, `stride` the length of a row.
void Put(Glyph& glyph, const uint8_t* from, int stride) {
  glyph.page = 0;
  if (glyph.width > Glyphs::kWide || glyph.height > Glyphs::kHigh) glyph.width = glyph.height = 0;
  if (!glyph.width || !glyph.height) return;
  for (auto at = pages.begin(); at != pages.end() && !glyph.page; ++at)
    if (!at->second.isLeaving && FindPlace(at->second, glyph)) glyph.page = at->first;
  if (!glyph.page) {
    glyph.page = ++lastPage;
    GlyphPage& page = pages[lastPage] = MakePage();
    FindPlace(page, glyph);
  }
  GlyphPage& page = pages[glyph.page];
  for (int row = 0; row < glyph.height; ++row)
    std::memcpy(&page.pixels[size_t((glyph.y + row) * Glyphs::kWide + glyph.x)], from + row * stride,
                size_t(glyph.width));
  page.newFrom = std::min(page.newFrom, glyph.y);
  page.newTo = std::max(page.newTo, glyph.y + glyph.height);
}

const Glyph& Find(const FontGlyph& character, const GlyphKey& key, int spread) {
  const auto [found, isNew] = glyphs.try_emplace(key);
  Glyph& glyph = found->second;
  if (isNew) {
    const float size = float(key.size) / 4;
    const Coverage drawn = character.face
                               ? character.face->Draw(character.glyph, size, key.isExact, float(key.shift) / 4)
                               : DrawBox(character.advance, size);
    const Coverage field = MakeField(drawn, spread, key.isExact);
    glyph = {0, 0, 0, field.width, field.height, field.left, field.top, size, spread};
    Put(glyph, field.pixels.data(), field.width);
  } else if (const auto page = pages.find(glyph.page); page != pages.end() && page->second.isLeaving) {
    Put(glyph, &page->second.pixels[size_t(glyph.y * Glyphs::kWide + glyph.x)], Glyphs::kWide);
  }
  if (glyph.page) pages[glyph.page].lastUse = Now.frame;
  return glyph;
}
}  // namespace

const Glyph& Glyphs::Exact(const FontGlyph& character, float pixels, float shift, bool hasEdge) {
  const auto size = int16_t(std::lround(pixels * 4));
  return Find(character, {character.face, character.glyph, size, int8_t(shift * 4), true, hasEdge}, hasEdge ? 6 : 1);
}
// An outline can be as wide as the spread. Without one, the field only has to soften the edges of text that is drawn
// smaller.
const Glyph& Glyphs::Shared(const FontGlyph& character, bool isTitle, bool hasEdge) {
  const int pixels = isTitle ? 96 : 40, spread = !hasEdge ? 3 : isTitle ? 12 : 6;
  return Find(character, {character.face, character.glyph, int16_t(pixels * 4), 0, false, hasEdge}, spread);
}
Ref<Texture> Glyphs::Page(uint32_t page) {
  const auto found = pages.find(page);
  return found == pages.end() ? nullptr : Ref<Texture>(found->second.texture);
}

static void RebuildTexts() {
  for (const Ref<Text>& text : World::FindAll<Text>(Search::All)) text->Rebuild();
}
void Glyphs::LeaveUnseen() {
  for (auto& [number, page] : pages) page.isLeaving = true;
  RebuildTexts();
}

// When there are too many pages, the least recently used one is freed. All texts are rebuilt in the next frame, which
// draws the glyphs that are still visible on other pages. If more is visible than fits, there is one more page.
static void MakeRoom() {
  static size_t most = Glyphs::kMostPages;
  if (std::erase_if(pages, [](const auto& page) { return page.second.isLeaving; })) {
    std::erase_if(glyphs, [](const auto& glyph) { return glyph.second.page && !pages.contains(glyph.second.page); });
    most = std::max(Glyphs::kMostPages, pages.size());
  }
  if (pages.size() <= most) return;
  const auto oldest = std::min_element(
      pages.begin(), pages.end(), [](const auto& a, const auto& b) { return a.second.lastUse < b.second.lastUse; });
  oldest->second.isLeaving = true;
  RebuildTexts();
}

void Glyphs::Send() {
  MakeRoom();
  for (auto& [number, page] : pages) {
    if (page.newFrom >= page.newTo) continue;
    if (TextureOnGpu::Of(*page.texture).TakeOther()) {
      page.newFrom = 0;
      page.newTo = page.rows.back().y + page.rows.back().height;
    }
    const std::span rows(&page.pixels[size_t(page.newFrom) * Glyphs::kWide],
                         size_t(page.newTo - page.newFrom) * Glyphs::kWide);
    page.texture->Write(std::as_bytes(rows), 0, page.newFrom, Glyphs::kWide, page.newTo - page.newFrom);
    page.newFrom = Glyphs::kHigh;
    page.newTo = 0;
  }
}
}  // namespace engine
