// Which font draws a sign.
#pragma once

#include <string_view>

#include "engine/fields.h"

namespace engine {
class Face;

// content/fonts.json. The first font is the usual one.
struct FontDocument {
  struct Language {
    Id language;
    int face = 0;  // its number in the file
    FIELDS(Language, language, face)
  };
  struct Font {
    Id name;
    std::string file;                 // comes with the program or with the system
    std::vector<Language> languages;  // the first one for all that are not listed
    std::vector<Id> fallbacks;        // other fonts, for signs that this one lacks
    FIELDS(Font, name, file, languages, fallbacks)
  };
  struct Style {
    Id name;
    Color color = kWhite;  // multiplied with that of the text
    float edge = 0;
    Color edgeColor = kWhite;
    FIELDS(Style, name, color, edge, edgeColor)
  };
  std::vector<Font> fonts;
  std::vector<Style> styles;
  FIELDS(FontDocument, fonts, styles)
};

struct FontSign {
  const Face* face = nullptr;  // none: a box stands for the sign
  uint32_t glyph = 0;
  float advance = 0;  // of the size
};

namespace Fonts {
void Use(FontDocument document);  // in place of what stands in content/
FontSign Find(Id font, Id language, char32_t sign);
const FontDocument::Style& Style(Id name);
extern Id language;  // of the game
extern int stamp;    // another number whenever what these answer may have changed
}  // namespace Fonts
}  // namespace engine
