// Texts, and kinds of signs. Texts are UTF-8, and lengths count signs.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace HXBase::Utility::StringUtility {
std::string_view Trim(std::string_view text, bool isStartOnly = false);  // without the white space around it
bool IsNullOrWhiteSpace(std::string_view text);
std::string ToLower(std::string_view text);                                         // its Latin letters; others stay
std::string Replace(std::string text, std::string_view what, std::string_view by);  // wherever it stands

// Cut into pieces with `insert` between them. The short one is the last, or with isReturn the first.
std::string InsertStringsByInterval(std::string_view text, int interval, std::string_view insert, bool isReturn);
std::optional<int> ParseInt(std::string_view text);   // a whole number, or none
std::string AddCommaToString(std::string_view text);  // "-1234" gives "-1,234"

bool IsAnyLineFeedCode(std::string_view text);
bool IsLineFeedCode(char32_t sign);

// What players may write: only signs of the kinds below.
std::string FilteringOriginalRegularExpression(std::string_view text);

bool IsHiragana(char32_t sign);
bool IsKatakana(char32_t sign);
bool IsKanji(char32_t sign);
bool IsBasicLatin(char32_t sign);  // without the space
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
