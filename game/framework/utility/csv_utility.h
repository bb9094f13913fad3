// Reads CSV files. White space around a field is ignored. A field in quotes can contain commas, line breaks and quotes,
// which are written twice. An empty line is a row with one empty field.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace CsvUtility {
using Rows = std::vector<std::vector<std::string>>;
Rows CsvToList(std::string_view text);  // stops at a row without a closing quote, which is logged
int countString(std::string_view text, std::string_view needle);  // also counts overlapping ones
}  // namespace CsvUtility

namespace HXBase::Utility::CsvUtility {
inline ::CsvUtility::Rows ConvertCsvToList(std::string_view text) { return ::CsvUtility::CsvToList(text); }
inline int GetCountString(std::string_view text, std::string_view needle) {
  return ::CsvUtility::countString(text, needle);
}
}  // namespace HXBase::Utility::CsvUtility
