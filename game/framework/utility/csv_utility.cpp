#include "game/framework/utility/csv_utility.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/utf8.h"
#include "game/framework/utility/string_utility.h"

namespace CsvUtility {
using HXBase::Utility::StringUtility::Trim;

static std::string Unquoted(std::string_view field) {
  if (field.size() < 2 || !field.starts_with('"') || !field.ends_with('"')) return std::string(field);
  field = field.substr(1, field.size() - 2);
  std::string text;
  for (size_t i = 0; i < field.size(); ++i) {
    text += field[i];
    if (field.substr(i, 2) == "\"\"") ++i;
  }
  return text;
}

// The end of the field that begins here: the next comma, or the end of the row. Commas within quotes are skipped.
static size_t EndOf(std::string_view row, size_t begin) {
  const size_t first = row.size() - Trim(row.substr(begin), true).size();
  if (first < row.size() && row[first] == '"') {
    size_t at = first + 1;
    while (at < row.size() && (row[at] != '"' || row.substr(at, 2) == "\"\"")) at += row[at] == '"' ? 2 : 1;
    const size_t comma = at < row.size() ? row.size() - Trim(row.substr(at + 1), true).size() : row.size();
    if (at < row.size() && (comma == row.size() || row[comma] == ',')) return comma;
  }
  return std::min(row.find(',', begin), row.size());
}

Rows CsvToList(std::string_view text) {
  Rows rows;
  if (text.starts_with(engine::byteOrderMark)) text.remove_prefix(engine::byteOrderMark.size());
  const size_t first = std::min(text.find_first_not_of("\r\n"), text.size());
  text = text.substr(first, text.find_last_not_of("\r\n") + 1 - first);
  for (size_t begin = 0; begin <= text.size();) {
    size_t end = begin;
    bool isQuoted = false;
    for (; end < text.size() && (isQuoted || text[end] != '\n'); ++end) isQuoted ^= text[end] == '"';
    if (isQuoted) {
      engine::LogError("a quotation mark is missing in a CSV file");
      break;
    }
    std::string_view row = text.substr(begin, end - begin);
    row = row.substr(0, row.find_last_not_of("\r\n") + 1);
    std::vector<std::string>& fields = rows.emplace_back();
    for (size_t at = 0; at <= row.size();) {
      const size_t comma = EndOf(row, at);
      fields.push_back(Unquoted(Trim(row.substr(at, comma - at))));
      at = comma + 1;
    }
    begin = end + 1;
  }
  return rows;
}

int countString(std::string_view text, std::string_view needle) {
  int count = 0;
  for (size_t at = 0; !needle.empty() && (at = text.find(needle, at)) != text.npos; ++at) ++count;
  return count;
}
}  // namespace CsvUtility
