#include "engine/text/fonts.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/assets.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/text/face.h"
#include "engine/utf8.h"

namespace engine::Fonts {
Id language = "tw";
int stamp = 0;

// Used when there is no content/fonts.json.
static constexpr std::string_view kUsual = R"({"fonts": [
  {"name": "Regular", "file": "NotoSansCJK-Regular.ttc",
   "languages": [{"language": "tw", "face": 3}, {"language": "ja", "face": 0}]},
  {"name": "Bold", "file": "NotoSansCJK-Bold.ttc",
   "languages": [{"language": "tw", "face": 3}, {"language": "ja", "face": 0}]}]})";

static FontDocument& Document() {
  static FontDocument document = [] {
    FontDocument read;
    if (Files::Exists(Files::BuiltIn("fonts.bundle")))
      if (const Ref<TextFile> file = BuiltIn<TextFile>("fonts"); file && FromJson(file->text, read)) return read;
    read = {};
    if (!FromJson(kUsual, read)) Fail("the usual fonts are malformed");
    return read;
  }();
  return document;
}
FontDocument Use(FontDocument document) {
  ++stamp;
  return std::exchange(Document(), std::move(document));
}

static std::string PathOf(const std::string& file) {
  for (const std::string& folder :
       {Files::BuiltIn("fonts"), std::string("/usr/share/fonts/opentype/noto"), std::string("/system/fonts")})
    if (std::string path = folder + "/" + file; Files::Exists(path)) return path;
  return file;
}

// Faces stay open, because texts and glyphs keep pointers to them.
static auto& Faces() {
  static std::map<std::pair<std::string, int>, std::unique_ptr<Face>> faces;
  return faces;
}
static const Face* FaceOf(const FontDocument::Font& font, Id language) {
  int number = font.languages.empty() ? 0 : font.languages[0].face;
  for (const FontDocument::Language& its : font.languages)
    if (its.language == language) number = its.face;
  const auto [found, isNew] = Faces().try_emplace({font.file, number});
  if (isNew) found->second = Face::Open(PathOf(font.file), number);
  return found->second.get();
}

static void LogMissing(std::string_view kind, Id name) {  // once for each name
  static std::vector<std::pair<std::string_view, Id>> logged;
  const std::pair missing(kind, name);
  if (!name || std::find(logged.begin(), logged.end(), missing) != logged.end()) return;
  logged.push_back(missing);
  LogError("there is no {0} {1}", kind, name.Text());
}

static const FontDocument::Font* FontOf(Id name) {
  const std::vector<FontDocument::Font>& fonts = Document().fonts;
  for (const FontDocument::Font& font : fonts)
    if (font.name == name) return &font;
  LogMissing("font", name);
  return fonts.empty() ? nullptr : &fonts[0];
}

FontGlyph Find(Id name, Id textLanguage, char32_t c) {
  const FontDocument::Font* font = FontOf(name);
  const Id in = textLanguage ? textLanguage : language;
  const auto look = [&](const FontDocument::Font& its) -> FontGlyph {
    const Face* face = FaceOf(its, in);
    const uint32_t glyph = face ? face->Find(c) : 0;
    return glyph ? FontGlyph{face, glyph, face->Advance(glyph)} : FontGlyph{};
  };
  FontGlyph found = font ? look(*font) : FontGlyph{};
  if (found.face) return found;
  if (font)
    for (const Id fallback : font->fallbacks)
      if (const FontDocument::Font* other = FontOf(fallback); other && (found = look(*other)).face) return found;
  // The font's own symbol for a missing character, or a box.
  if (const Face* face = font ? FaceOf(*font, in) : nullptr) return {face, 0, face->Advance(0)};
  return {nullptr, 0, c < 0x2e80 ? 0.55f : 1.f};
}

const FontDocument::Style& Style(Id name) {
  static const FontDocument::Style plain;
  for (const FontDocument::Style& style : Document().styles)
    if (style.name == name) return style;
  LogMissing("text style", name);
  return plain;
}

const std::vector<std::u32string>& OwnWords() {
  static std::vector<std::u32string> words;
  static int known = -1;
  if (std::exchange(known, stamp) == stamp) return words;
  words.clear();
  for (const std::string& word : Document().words)
    for (size_t at = (words.emplace_back(), 0); at < word.size();) words.back() += NextCharacter(word, at);
  return words;
}
}  // namespace engine::Fonts
