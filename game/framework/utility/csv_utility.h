// Tables in text files. Fields are parted by commas, and white space around them does not count. One between quotes may
// hold commas, line breaks and, doubled, quotes. An empty line is a row with one empty field.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace CsvUtility {
using Rows = std::vector<std::vector<std::string>>;
Rows CsvToList(std::string_view text);  // ends, with a log line, before a row whose quotes stay open
int countString(std::string_view text, std::string_view needle);  // those that overlap too
}  // namespace CsvUtility

namespace HXBase::Utility::CsvUtility {
inline ::CsvUtility::Rows ConvertCsvToList(std::string_view text) { return ::CsvUtility::CsvToList(text); }
inline int GetCountString(std::string_view text, std::string_view needle) {
  return ::CsvUtility::countString(text, needle);
}
}  // namespace HXBase::Utility::CsvUtility
