/*
 * Trims, searches, groups, parses and filters UTF-8 text. Code that must respect character borders
 * walks the bytes with NextCharacter, which moves a byte position past one character, and then
 * copies the bytes between two such positions, so characters are cut out whole and not encoded
 * anew. The character classes compare a code point with short lists of inclusive ranges, and the
 * filter keeps whatever falls into one of its classes. The functions share no changing state and
 * can be called in any order.
 */
#include "game/framework/utility/string_utility.h"

#include <algorithm>
#include <charconv>
#include <initializer_list>
#include <vector>

#include "engine/utf8.h"
#include "game/framework/words.h"

namespace HXBase::Utility::StringUtility {
namespace {
struct Range {
  // Not explicit, so that a list can mix single characters with pairs, as in {{9, 13}, ' '}.
  constexpr Range(char32_t only) : first(only), last(only) {}
  constexpr Range(char32_t first, char32_t last) : first(first), last(last) {}
  char32_t first, last;
};
bool In(char32_t sign, std::initializer_list<Range> ranges) {
  return std::any_of(ranges.begin(), ranges.end(), [&](Range r) { return sign >= r.first && sign <= r.last; });
}
bool IsWhiteSpace(char32_t sign) {
  return In(sign, {{9, 13}, ' ', 0x85, 0xA0, 0x1680, {0x2000, 0x200A}, 0x2028, 0x2029, 0x202F, 0x205F, 0x3000});
}
}  // namespace

// The result is a view into the caller's text and lives no longer than that text. Both positions
// start at the end, so a text of white space alone gives an empty view. For " a b " begin becomes
// 1 and end moves from 2 to 4, which leaves "a b".
std::string_view Trim(std::string_view text, bool isStartOnly) {
  size_t begin = text.size(), end = begin;
  for (size_t at = 0; at < text.size();) {
    const size_t sign = at;
    if (IsWhiteSpace(NextCharacter(text, at))) continue;
    begin = std::min(begin, sign);
    // NextCharacter has already moved `at` past this character, so end is exclusive. White space
    // between words is covered once a later visible character moves end on.
    end = at;
    // The first visible character settles the start, so IsNullOrWhiteSpace needn't read the rest
    // of a long text.
    if (isStartOnly) return text.substr(begin);
  }
  return text.substr(begin, end - begin);
}
bool IsNullOrWhiteSpace(std::string_view text) { return Trim(text, true).empty(); }

std::string ToLower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), engine::ToLower);
  return lower;
}

std::string Replace(std::string text, std::string_view what, std::string_view by) {
  // An empty pattern is found at every position, so the loop below would never end.
  if (what.empty()) return text;
  // The search goes on behind the inserted text, so replacing "a" by "aa" doesn't find its own
  // result again.
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size()) text.replace(at, what.size(), by);
  return text;
}

std::string InsertStringsByInterval(std::string_view text, int interval, std::string_view insert, bool isReturn) {
  std::vector<size_t> begins;
  for (size_t at = 0; at < text.size(); NextCharacter(text, at)) begins.push_back(at);
  // The remainder is the size of the short group at the front when counting from the end: 7
  // characters by 3 give 1, so breaks come before characters 1 and 4, as in 1,234,567. Intervals
  // below 1 count as 1, which also keeps the remainder from dividing by zero.
  const size_t length = size_t(std::max(interval, 1)), first = isReturn ? begins.size() % length : 0;
  std::string result;
  for (size_t i = 0; i < begins.size(); ++i) {
    // Without the test of i, a text of 6 characters by 3 would begin with the insert, since its
    // remainder is 0. No insert follows the last character either.
    if (i && i % length == first) result += insert;
    result += text.substr(begins[i], (i + 1 < begins.size() ? begins[i + 1] : text.size()) - begins[i]);
  }
  return result;
}
template <class T> static std::optional<T> Parse(std::string_view text) {
  text = Trim(text);
  // std::from_chars accepts a minus but no plus, and it doesn't skip white space, hence the
  // trimming before.
  if (text.starts_with('+')) text.remove_prefix(1);
  T value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text must be used up, so "12a" gives nothing. An empty text or a number too large
  // for T sets the error.
  return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}
std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<int64_t> ParseLong(std::string_view text) { return Parse<int64_t>(text); }
std::string AddCommaToString(std::string_view text) {
  // 1 with a leading minus, otherwise 0. The minus stays out of the grouping, or "-123" would
  // become "-,123".
  const size_t sign = text.starts_with('-');
  return std::string(text.substr(0, sign)) + InsertStringsByInterval(text.substr(sign), 3, ",", true);
}

bool IsAnyLineFeedCode(std::string_view text) { return text.find('\n') != text.npos; }
bool IsLineFeedCode(char32_t sign) { return sign == '\n'; }

std::string FilteringOriginalRegularExpression(std::string_view text) {
  // One match is enough to keep a character. The two digit classes needn't be listed, because
  // IsBasicLatin and IsHalfwidthAndFullwidthForms include their ranges.
  static constexpr bool (*kinds[])(char32_t) = {IsBasicLatin,
                                                IsHiragana,
                                                IsKatakana,
                                                IsKanji,
                                                IsHalfwidthAndFullwidthForms,
                                                IsCJKSymbolsAndPunctuation,
                                                IsLatin1Supplement,
                                                IsCyrillic,
                                                IsGeneralPunctuation,
                                                IsNumberForms,
                                                IsArrows,
                                                IsMathematicalOperators,
                                                IsEnclosedAlphanumerics,
                                                IsBoxDrawing,
                                                IsEnclosedCJKLettersAndMonths,
                                                IsMiscellaneousSymbols};
  std::string kept;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const char32_t sign = NextCharacter(text, at);
    if (std::any_of(std::begin(kinds), std::end(kinds), [&](auto isKind) { return isKind(sign); }))
      kept += text.substr(begin, at - begin);
  }
  return kept;
}

// The first range ends before U+3094, so the filter drops ゔ.
bool IsHiragana(char32_t s) { return In(s, {{0x3041, 0x3093}, {0x309B, 0x309E}}); }
bool IsKatakana(char32_t s) { return In(s, {{0x30A1, 0x30F6}, {0x30FC, 0x30FE}}); }
bool IsKanji(char32_t s) { return In(s, {{0x3400, 0x4DBF}, {0x4E00, 0x9FCF}, {0xF900, 0xFAFF}}); }
bool IsBasicLatin(char32_t s) { return In(s, {{0x21, 0x7E}}); }
bool IsLatin1Supplement(char32_t s) { return In(s, {0xB0, 0xD7, 0xF7}); }
bool IsAsciiDigit(char32_t s) { return In(s, {{'0', '9'}}); }
bool IsFullwidthDigit(char32_t s) { return In(s, {{0xFF10, 0xFF19}}); }
bool IsCyrillic(char32_t s) { return In(s, {{0x410, 0x44F}}); }
bool IsGeneralPunctuation(char32_t s) {
  return In(s, {0x2010, 0x2015, 0x2016, 0x2018, 0x2019, 0x201C, 0x201D, 0x2020, 0x2021, 0x2025, 0x2026, 0x203B});
}
bool IsNumberForms(char32_t s) { return In(s, {{0x2160, 0x2169}, {0x2170, 0x2179}}); }
bool IsArrows(char32_t s) { return In(s, {{0x2190, 0x2193}, 0x21D2, 0x21D4}); }
bool IsMathematicalOperators(char32_t s) {
  return In(s, {0x2200,           0x2202, 0x2203, 0x2207, 0x2208, 0x220B, 0x2211, 0x221A, {0x221D, 0x2220}, 0x2225,
                {0x2227, 0x222C}, 0x222E, 0x2234, 0x2235, 0x223D, 0x2252, 0x2260, 0x2261, 0x2266,           0x2267,
                0x226A,           0x226B, 0x2282, 0x2283, 0x2286, 0x2287, 0x22A5, 0x22BF});
}
bool IsEnclosedAlphanumerics(char32_t s) { return In(s, {{0x2460, 0x2473}}); }
bool IsBoxDrawing(char32_t s) {
  return In(s, {{0x2500, 0x2503}, 0x250C, 0x250F, 0x2510, 0x2513, 0x2514, 0x2517, 0x2518, {0x251B, 0x251D}});
}
// The ideographic space U+3000 is left out, as U+0020 is in IsBasicLatin, so the filter lets no
// white space through.
bool IsCJKSymbolsAndPunctuation(char32_t s) { return In(s, {{0x3001, 0x3003}, {0x3005, 0x3015}}); }
bool IsEnclosedCJKLettersAndMonths(char32_t s) { return In(s, {0x3231, 0x3232, 0x3239, {0x32A4, 0x32A8}}); }
bool IsHalfwidthAndFullwidthForms(char32_t s) { return In(s, {{0xFF01, 0xFF5E}, {0xFF61, 0xFF9F}, {0xFFE0, 0xFFE5}}); }
bool IsMiscellaneousSymbols(char32_t s) { return In(s, {0x2605, 0x2606, 0x2640, 0x2642, 0x266A, 0x266D, 0x266F}); }
}  // namespace HXBase::Utility::StringUtility
