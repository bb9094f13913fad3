/*
 * Turns the built-in name list into CSV rows; without the file, empty text is parsed.
 */
#include "game/data/session/word_list.h"

#include "engine/assets.h"
#include "game/framework/words.h"

namespace Live {
CsvUtility::Rows LoadSpecCsvFile() {
  const Ref<TextFile> file = BuiltIn<TextFile>("builtin/RandomName");
  return CsvUtility::CsvToList(file ? file->text : "");
}
}  // namespace Live
