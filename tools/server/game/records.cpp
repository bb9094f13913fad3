#include "tools/server/game/records.h"

#include <algorithm>
#include <charconv>

#include "engine/log.h"

using namespace engine;

namespace server {
static bool IsWhole(const Field& field) { return field.type->kind == Type::Whole; }
static std::string CellOf(const void* record, const Field& field) {
  const void* at = field.In(record);
  if (field.type->kind == Type::Text) return *static_cast<const std::string*>(at);
  if (!IsWhole(field)) return WriteJson(at, *field.type);
  return std::to_string(field.type->size == 8 ? *static_cast<const int64_t*>(at) : *static_cast<const int*>(at));
}
void ReadCell(std::string_view cell, const Field& field, void* record) {
  void* at = field.In(record);
  const char* end = cell.data() + cell.size();
  if (field.type->kind == Type::Text) *static_cast<std::string*>(at) = cell;
  else if (!IsWhole(field)) (void)(cell.empty() || ReadJson(cell, {}, at, *field.type));
  else if (field.type->size == 8) std::from_chars(cell.data(), end, *static_cast<int64_t*>(at));
  else std::from_chars(cell.data(), end, *static_cast<int*>(at));
}

std::vector<std::pair<std::string_view, std::string_view>>& Index::All() {
  static std::vector<std::pair<std::string_view, std::string_view>> all;
  return all;
}

void AnyRecords::MakeTable(AccountFile& file, const Table& table) {
  const std::string name(table.name);
  std::vector<std::string> columns{"owner integer"};
  for (const Field& field : table.fields)
    columns.push_back(field.name + (IsWhole(field) ? " integer not null default 0" : " text not null default ''"));
  file.MakeTable(name, std::move(columns), "owner, " + table.fields[0].name);
  for (const auto& [indexed, columns] : Index::All())
    if (indexed == name) {
      std::string id = name + "_";
      std::ranges::copy_if(columns, std::back_inserter(id), [](char c) { return std::isalnum(uint8_t(c)); });
      file.Run(Format("create index if not exists {0} on {1} ({2})", id, name, columns));
    }
}

void AnyRecords::Load(AccountFile& file, int player) {
  const Table& table = TableOfAll();
  std::string columns = "owner";
  for (const Field& field : table.fields) columns += ", " + field.name;
  file.Each(Format("select {0} from {1} where owner = ?", columns, table.name), {std::to_string(player)},
            [&](const Database::Cells& cells) {
              int number = 0;
              std::from_chars(cells[1].data(), cells[1].data() + cells[1].size(), number);
              void* record = At(number);
              for (size_t i = 1; i < table.fields.size(); ++i) ReadCell(cells[i + 1], table.fields[i], record);
            });
}

void AnyRecords::Save(AccountFile& file, int player) {
  const Table& table = TableOfAll();
  std::vector<std::string> columns{"owner"};
  if (!changed_.empty())
    for (const Field& field : table.fields) columns.push_back(field.name);
  for (const int number : changed_) {
    Database::Row row{std::to_string(player)};
    for (const Field& field : table.fields) row.push_back(CellOf(At(number), field));
    file.Store(table.name, columns, std::move(row));
  }
  const std::string statement = Format("delete from {0} where owner = ? and {1} = ?", table.name, table.fields[0].name);
  for (const int number : removed_) file.Run(statement, {std::to_string(player), std::to_string(number)});
  changed_.clear();
  removed_.clear();
}
}  // namespace server
