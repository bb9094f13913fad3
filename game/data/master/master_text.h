// The common functions of master data records.
//
// Members that begin with Mb are ids of messages; the function beside them gives the text. Times are seconds of the
// server's clock since 1970, and an end is the first second that is no longer part of it.
#pragma once

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
std::string TextOf(const std::string& messageId);  // in the player's language

// Returns a record with its texts as JSON, for the log.
std::string DumpRecord(std::string_view className, const Table& table, const void* record);
template <class Row> std::string ToString(const Row& row)
  requires requires { Row::tableName; }
{
  return DumpRecord(Row::className, TableOf<Row>(), &row);
}
}  // namespace Live
