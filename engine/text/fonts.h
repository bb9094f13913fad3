// Selects the font for each character.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"

namespace engine {
class Face;

// The document content/fonts.json. The first font is the default.
struct FontDocument {
  struct Language {
    Id language;
    int face = 0;  // index of the face in a font collection
    FIELDS(Language, language, face)
  };
  struct Font {
    Id name;
    std::string file;                 // is searched in content/ and among the system's fonts
    std::vector<Language> languages;  // the first one is the default
    std::vector<Id> fallbacks;        // other fonts, for characters that this one does not have
    FIELDS(Font, name, file, languages, fallbacks)
  };
  struct Style {
    Id name;
    Color color = kWhite;  // multiplied with the color of the text
    float outline = 0;
    Color outlineColor = kWhite;
    FIELDS(Style, name, color, outline, outlineColor)
  };
  std::vector<Font> fonts;
  std::vector<Style> styles;
  std::vector<std::string> words;  // names and words that no dictionary has, so that no line ends within them
  FIELDS(FontDocument, fonts, styles, words)
};

struct FontGlyph {
  const Face* face = nullptr;  // null: no font has the character, and a box is drawn
  uint32_t glyph = 0;
  float advance = 0;  // relative to the font size
};

namespace Fonts {
FontDocument Use(FontDocument document);  // replaces content/fonts.json and returns the last one, for tests
FontGlyph Find(Id font, Id language, char32_t c);
const FontDocument::Style& Style(Id name);
const std::vector<std::u32string>& OwnWords();  // those of the document
extern Id language;                             // the language of the game
extern int stamp;                               // changes whenever the results of these functions may have changed
}  // namespace Fonts
}  // namespace engine
