/*
 * Turns a text with tags into characters and these into lines. The constructor reads the text
 * once; Fill and Wanted then only break the same characters again for another width. Break works
 * in unshrunk units and rewrites `lines`, `size` and each character's x, so whoever calls it with
 * a scale below 1 divides the room by the scale and multiplies `size` by it afterwards. Fill must
 * come before the lines are used for drawing, and Begin relies on the `size` that Fill leaves.
 */
#include "engine/text/layout.h"

#include <algorithm>
#include <charconv>

#include "engine/text/face.h"
#include "engine/text/words.h"
#include "engine/utf8.h"

namespace engine {
namespace {
constexpr size_t kMostCharacters = 16000;  // a limit for texts that nobody could read anyway
constexpr float kMiddle = 0.36f;  // the height of the characters' middle above the baseline, relative to the font size

constexpr bool IsIn(std::u32string_view list, char32_t c) { return list.find(c) != list.npos; }
constexpr bool NeverBegins(char32_t c) {
  return IsIn(
      U"、。，．・：；？！ー…‥々〻ゝゞヽヾ〜～ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ」』）］｝〕〉》】〙〗〟’"
      U"”″′％℃゛゜"
      U"｡｣､･ﾞﾟｰ,.!?:;)]}»›%·、︑︒﹐﹑﹒﹔﹕﹖﹗﹚﹜﹞",
      c);
}
constexpr bool NeverEnds(char32_t c) { return IsIn(U"「『（［｛〔〈《【〘〖〝‘“￥＄＃｢([{«‹$¥#﹙﹛﹝", c); }
// East Asian characters can be separated anywhere; Latin ones form words.
constexpr bool IsWide(char32_t c) { return c >= 0x2e80 || c == U'…' || c == U'—'; }
constexpr bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }

// The first test wins over the second: after a space, a closing bracket still cannot begin a line.
// Spaces never begin one either, so they stay at the end of the line before. A hyphen allows a
// break behind it, but not before a digit, which keeps -5 whole.
bool MayPart(char32_t left, char32_t right) {
  if (right == ' ' || NeverBegins(right) || IsUnseen(right)) return false;
  if (left == ' ' || left == 0x3000) return true;
  if (NeverEnds(left) || (left == right && left == U'—')) return false;
  return IsWide(left) || IsWide(right) || (left == '-' && !IsDigit(right));
}

uint32_t HexColor(std::string_view digits) {  // red in the lowest byte; 0: not a color
  uint32_t number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
  if (error != std::errc() || end != digits.data() + digits.size()) return 0;
  // Six digits get a full alpha. ff0033 becomes ff0033ff, and swapping the bytes gives 0xff3300ff,
  // with red lowest.
  if (digits.size() == 6) number = number << 8 | 0xff;
  else if (digits.size() != 8) return 0;
  // 0 means the color of the text, so a transparent black keeps the lowest bit.
  return __builtin_bswap32(std::max(number, 1u));
}
uint32_t ColorOf(std::string_view value) {
  if (value.size() > 1 && (value.front() == '"' || value.front() == '\'')) value = value.substr(1, value.size() - 2);
  if (value.starts_with('#')) return HexColor(value.substr(1));
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"red", "ff0000"},   {"yellow", "ffff00"}, {"green", "00ff00"},  {"blue", "0000ff"},
      {"white", "ffffff"}, {"black", "000000"},  {"orange", "ff8000"}, {"purple", "a020f0"}};
  for (const auto& [name, color] : names)
    if (name == value) return HexColor(color);
  return 0;
}

// The character as it is written with effects that change its case.
char32_t InCase(char32_t c, uint32_t effects) {
  const bool isSmall = (c >= 'a' && c <= 'z') || (c >= U'ａ' && c <= U'ｚ');
  const bool isCapital = (c >= 'A' && c <= 'Z') || (c >= U'Ａ' && c <= U'Ｚ');
  if (isCapital && Has(effects, TextEffects::LowerCase)) return c + 32;
  return isSmall && (Has(effects, TextEffects::UpperCase) || Has(effects, TextEffects::SmallCaps)) ? c - 32 : c;
}

// Colors and sizes are stacks: an opening tag pushes and a closing one pops. The lowest entry is
// never popped, so surplus closing tags do no harm. Read must fill `sizes` before the first Take,
// which uses its first and last entries.
struct Manner {  // the style of the following characters
  std::vector<uint32_t> colors{0};
  std::vector<float> sizes;
  bool breaks = false;

  // Handles the text between < and >. False: it is not a tag, and is shown as text.
  bool Take(std::string_view tag) {
    const bool isClosing = tag.starts_with('/');
    if (isClosing) tag.remove_prefix(1);
    const size_t nameEnd = std::min(tag.find_first_of("=: "), tag.size());
    const std::string_view name = tag.substr(0, nameEnd);
    const std::string_view value = tag.substr(std::min(nameEnd + 1, tag.size()));
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    if (name.starts_with('#') && !isClosing) {
      // A wrong color is pushed as 0, so that the closing tag still finds an entry of its own to
      // remove.
      colors.push_back(HexColor(name.substr(1)));
    } else if (name.empty() || !std::all_of(name.begin(), name.end(), isLetter)) {
      return false;
    } else if (name == "br") {
      breaks = true;
    } else if (name == "color") {
      if (!isClosing) colors.push_back(ColorOf(value));
      else if (colors.size() > 1) colors.pop_back();
    } else if (name == "size") {
      float size = 0;
      std::from_chars(value.data(), value.data() + value.size(), size);
      // A percentage refers to the size of the whole text, not to that of the surrounding tag:
      // with a base of 100, 200% is 200 even inside a size of 50.
      if (value.ends_with('%')) size *= sizes[0] / 100;
      if (!isClosing) sizes.push_back(size > 0 ? std::min(size, 1000.f) : sizes.back());
      else if (sizes.size() > 1) sizes.pop_back();
    }
    return true;  // unknown tags are ignored
  }
};
}  // namespace

TextLayout::TextLayout(const TextSettings& settings) : text_(settings.text), settings_(settings) {
  // The view has to point to the layout's own copy, because the caller's string may be gone when
  // IsFor compares the settings.
  settings_.text = text_;
  Read();
}

void TextLayout::Fill(const vec2& room) {
  if (room == room_) return;
  room_ = room;
  scale = 1;
  BreakToFit(room);
  if (settings_.smallest > 0 && settings_.smallest < settings_.size) Shrink(room);
  // Balancing needs the final scale, so it comes last. It is skipped if a word had to be broken,
  // as narrower lines would not help there.
  if (settings_.isBalanced && settings_.wraps && lines.size() > 1 && !hasPartedWord_) Balance(room.x / scale);
}
vec2 TextLayout::Wanted(float width) {
  if (!settings_.wraps) width = 0;
  if (width == wantedFor_) return wanted_;
  wantedFor_ = width;
  Break(width);
  // Break has replaced the lines that Fill made. A room that no caller asks for makes the next
  // Fill do its work again.
  room_ = vec2(-1);
  return wanted_ = size;
}

void TextLayout::Read() {
  Manner manner;
  manner.sizes = {settings_.size};
  const std::string_view text = text_;
  for (size_t at = 0; at < text.size() && characters.size() < kMostCharacters;) {
    const size_t begin = at;
    char32_t code = NextCharacter(text, at);
    if (code == '<' && !settings_.isPlain) {
      // Only the next 64 bytes are searched for the end of a tag, so a lone < does not cost a
      // search through the whole text. Another < or a line break also ends the search, and the <
      // is then shown as a character.
      const size_t end = text.substr(at, 64).find_first_of("<>\n");
      if (end != text.npos && text[at + end] == '>' && manner.Take(text.substr(at, end))) {
        at += end + 1;
        // A tag for a line break continues below as a line break character; other tags leave no
        // character.
        if (!std::exchange(manner.breaks, false)) continue;
        code = '\n';
      }
    }
    if (code == '\t') code = ' ';
    if (IsUnseen(code)) continue;
    Character& character = characters.emplace_back();
    character.code = InCase(code, settings_.effects);
    character.begin = uint32_t(begin);
    character.size = manner.sizes.back();
    if (character.code != code && Has(settings_.effects, TextEffects::SmallCaps)) character.size *= 0.8f;
    if (Has(settings_.effects, TextEffects::SuperScript) || Has(settings_.effects, TextEffects::SubScript))
      character.size *= 0.6f;
    code = character.code;
    character.color = manner.colors.back();
    // The pointer is taken after emplace_back, which may move the characters. Kerning changes the
    // advance of this earlier character, since that decides where the current one stands.
    Character* before = characters.size() > 1 ? &characters.end()[-2] : nullptr;
    if (code == '\n') continue;
    character.font = Fonts::Find(settings_.font, settings_.language, code);
    character.advance = character.font.advance * character.size + settings_.spacing;
    if (!before || before->code == '\n') continue;
    character.mayBegin = MayPart(before->code, code);
    // No kerning between digits, so that they stay in place while a number counts.
    if (settings_.isKerned && before->font.face == character.font.face && character.font.face && !IsWide(code) &&
        !IsWide(before->code) && !(IsDigit(code) && IsDigit(before->code)))
      before->advance += character.font.face->Kerning(before->font.glyph, character.font.glyph) * character.size;
  }
}

// Tries to keep words whole first. If that does not fit, it allows breaks within words, and if
// even these do not help, it returns to whole words. The lines always belong to the last attempt.
bool TextLayout::BreakToFit(const vec2& room) {
  const auto fits = [&] { return size.x <= room.x + 0.01f && size.y <= room.y + 0.01f; };
  Break(room.x);
  if (!settings_.wraps || lines.size() < 2 || fits()) return fits();
  Break(room.x, Ends::Anywhere);
  if (fits()) return true;
  Break(room.x);
  return false;
}

// Searches the narrowest width that needs no more lines.
void TextLayout::Balance(float width) {
  const size_t count = lines.size();
  // Shrink has already scaled `size`, so it is divided here. The bisection keeps `wide` as a width
  // that needs no more lines and breaks no word: with a widest line of 300 and a room of 340, it
  // first tries 245.
  float narrow = size.x / scale / 2, wide = width;
  for (int i = 0; i < 6; ++i) {
    const float middle = (narrow + wide) / 2;
    Break(middle);
    (lines.size() <= count && !hasPartedWord_ ? wide : narrow) = middle;
  }
  Break(wide);
  size *= scale;
}

// The last character after `begin` and not behind `end` that begins a word and stands at `from` or behind it.
size_t TextLayout::LastWord(size_t begin, size_t end, float from) {
  // The word search covers the whole text and is done once, when a line first needs it.
  if (!std::exchange(knowsWords_, true)) {
    std::u32string all;
    for (const Character& character : characters) all += character.code;
    const std::vector<bool> begins = Words::FindIn(all, settings_.language);
    for (size_t i = 0; i < characters.size(); ++i)
      characters[i].beginsWord = characters[i].mayBegin && (begins[i] || !IsWide(characters[i].code));
  }
  for (size_t i = end; i > begin && characters[i].x >= from; --i)
    if (characters[i].beginsWord) return i;
  return end;
}

// If all behind the first line has room in a second one, the first ends where a speaker would pause.
size_t TextLayout::LastPause(size_t begin, size_t end, float from, float most) const {
  // Only the first line of a paragraph is moved to a pause. For 初次見面，請多指教。 at size 20 and a width
  // of 180, it ends behind the comma, because the other five characters need only 100.
  if (begin > 0 && characters[begin - 1].code != '\n') return end;
  float rest = 0;
  for (size_t i = end; i < characters.size() && characters[i].code != '\n' && rest <= most; ++i)
    rest += characters[i].advance;
  // `rest` grows with each character that moves to the second line, and the search stops when that
  // line would be too wide.
  for (size_t i = end; i > begin && characters[i].x >= from && rest <= most; rest += characters[--i].advance)
    if (characters[i].mayBegin && IsIn(U"。、，！？…", characters[i - 1].code)) return i;
  return end;
}

void TextLayout::Break(float width, Ends ends) {
  lines.clear();
  hasPartedWord_ = false;
  size = vec2(0);
  // The small addition keeps rounding errors from breaking a text that gets exactly the width it
  // wanted.
  const float most = settings_.wraps && width > 0 ? width * 1.0001f + 0.01f : 1e9f;
  // begin may equal the number of characters: this gives an empty text its one line, and a text
  // that ends with a line break its empty last line. Without a reason to break, `next` lies beyond
  // that and ends the loop.
  for (size_t begin = 0, next = 0; begin <= characters.size(); begin = next) {
    Line line{begin, characters.size()};
    float x = 0, tallest = 0;
    size_t parting = begin;
    next = characters.size() + 1;
    for (size_t i = begin; i < characters.size(); ++i) {
      Character& character = characters[i];
      if (character.code == '\n') {
        line.end = i;
        next = i + 1;
        break;
      }
      character.x = x;
      if (character.mayBegin) parting = i;
      // Spaces may extend beyond the end of the line.
      if (i > begin && character.code != ' ' && x + character.advance - settings_.spacing > most) {
        constexpr float shortest = 0.4f;  // share of the width that a line has at least
        if (parting > begin && ends == Ends::AfterWords) parting = LastWord(begin, parting, most * shortest);
        if (parting > begin) parting = LastPause(begin, parting, most * shortest, most);
        hasPartedWord_ |= parting == begin || !characters[parting].beginsWord;
        // Without any place to part, the line ends before the character that has no room. This is
        // never the line's first one, so the loop advances even in a room of width 0.
        line.end = next = parting > begin ? parting : i;
        break;
      }
      x += character.advance;
    }
    // Measured only now, because the break may have moved back and left characters to the next
    // line. Spaces at the end do not count for the width.
    for (size_t i = begin; i < line.end; ++i) {
      tallest = std::max(tallest, characters[i].size);
      if (characters[i].code != ' ') line.width = characters[i].x + characters[i].advance - settings_.spacing;
    }
    if (tallest == 0)
      tallest = characters.empty() ? settings_.size : characters[std::min(begin, characters.size() - 1)].size;
    line.height = tallest * settings_.lineHeight;
    // At size 20 and a line height of 1.45, the line is 29 high and its baseline lies at 14.5 +
    // 7.2 = 21.7. The spacing after a paragraph is added later, so it does not move the baseline.
    line.baseline = size.y + line.height / 2 + tallest * kMiddle;
    if (line.end < characters.size() && characters[line.end].code == '\n')
      line.height += tallest * settings_.paragraphSpacing;
    size = {std::max(size.x, line.width), size.y + line.height};
    lines.push_back(line);
  }
  if (characters.empty()) size = vec2(0);
}

void TextLayout::Shrink(const vec2& given) {
  const vec2 room = given + 0.01f;
  const float least = settings_.smallest / settings_.size;
  if (!settings_.wraps) {
    // Without wrapping, the size grows evenly with the scale, so no search is needed: a width of
    // 200 in a room of 100 gives 0.5, unless `smallest` demands more.
    scale = std::clamp(std::min(room.x / std::max(size.x, 0.01f), room.y / std::max(size.y, 0.01f)), least, 1.f);
    size *= scale;
    return;
  }
  // With smaller characters, other line breaks are possible, so the largest size that fits is searched.
  const auto fits = [&](float to) { return BreakToFit(given / to); };
  if (fits(1)) return;
  float small = least, large = 1;
  for (int i = 0; i < 7; ++i) {
    const float middle = (small + large) / 2;
    (fits(middle) ? small : large) = middle;
  }
  // `small` is the largest scale that was found to fit, or the least one allowed if none did. The
  // last attempt may have been another one, so the lines are broken again.
  scale = small;
  BreakToFit(given / scale);
  size *= scale;
}

vec2 TextLayout::Begin(const Line& line, const Rect& area, vec2 shares) const {
  // `size` is already scaled, but the values of a line are not. The y axis points up, so the
  // distances from the top are subtracted.
  const float height = characters.empty() ? line.height * scale : size.y;  // an empty text has a place for the caret
  return {area.min.x + (area.size.x - line.width * scale) * shares.x,
          area.Max().y - (area.size.y - height) * shares.y - line.baseline * scale};
}
}  // namespace engine
