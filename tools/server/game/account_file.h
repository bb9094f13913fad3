// The SQLite file with all accounts, which outlasts damage. The file has a copy, and each row has a checksum, because
// SQLite does not notice when a value changes on the disk.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/files.h"

namespace server {
class AccountFile : public engine::Database {
 public:
  // Damaged rows are repaired if a single bit has changed, or taken from the copy. It also replaces a missing file, and
  // what cannot be read of a damaged one.
  explicit AccountFile(const std::string& path);
  void MakeCopy() const;  // any thread

  // `columns` begin with their names: "player integer not null default 0". An older table gets those that it lacks.
  void MakeTable(const std::string& table, std::vector<std::string> columns, std::string_view key);
  void Store(std::string_view table, const std::vector<std::string>& columns, Row values);

 private:
  void CheckLog();
  void CheckRows(const std::string& table);
  enum class Repair { None, OfBits, FromCopy };
  // A row that cannot be repaired stays as it is, with a new checksum.
  Repair RepairRow(const std::string& table, const std::vector<std::string>& columns, Row& row, bool triesBits);
  std::vector<Row> RunInCopy(const std::string& statement, const Row& values) const;
  const std::string path_;
};
}  // namespace server
