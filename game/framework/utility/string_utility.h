// UTF-8 texts and classes of characters. Lengths count characters, not bytes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace HXBase::Utility::StringUtility {
std::string_view Trim(std::string_view text, bool isStartOnly = false);  // removes white space at both ends
bool IsNullOrWhiteSpace(std::string_view text);
std::string ToLower(std::string_view text);                                         // changes only Latin letters
std::string Replace(std::string text, std::string_view what, std::string_view by);  // replaces every occurrence

// Inserts a text after every `interval` characters, counted from the beginning, or with isReturn from the end.
std::string InsertStringsByInterval(std::string_view text, int interval, std::string_view insert, bool isReturn);
std::optional<int> ParseInt(std::string_view text);  // nothing if the text is not an integer of this size
std::optional<int64_t> ParseLong(std::string_view text);
std::string AddCommaToString(std::string_view text);  // "-1234" becomes "-1,234"

bool IsAnyLineFeedCode(std::string_view text);
bool IsLineFeedCode(char32_t sign);

// Removes all characters that players may not type. The classes below are allowed.
std::string FilteringOriginalRegularExpression(std::string_view text);

bool IsHiragana(char32_t sign);
bool IsKatakana(char32_t sign);
bool IsKanji(char32_t sign);
bool IsBasicLatin(char32_t sign);  // without the space character
bool IsLatin1Supplement(char32_t sign);
bool IsAsciiDigit(char32_t sign);
bool IsFullwidthDigit(char32_t sign);
bool IsCyrillic(char32_t sign);
bool IsGeneralPunctuation(char32_t sign);
bool IsNumberForms(char32_t sign);
bool IsArrows(char32_t sign);
bool IsMathematicalOperators(char32_t sign);
bool IsEnclosedAlphanumerics(char32_t sign);
bool IsBoxDrawing(char32_t sign);
bool IsCJKSymbolsAndPunctuation(char32_t sign);
bool IsEnclosedCJKLettersAndMonths(char32_t sign);
bool IsHalfwidthAndFullwidthForms(char32_t sign);
bool IsMiscellaneousSymbols(char32_t sign);
}  // namespace HXBase::Utility::StringUtility
