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
static void ReadCell(std::string_view cell, const Field& field, void* record) {
  void* at = field.In(record);
  const char* end = cell.data() + cell.size();
  if (field.type->kind == Type::Text) *static_cast<std::string*>(at) = cell;
  else if (!IsWhole(field)) (void)(cell.empty() || ReadJson(cell, {}, at, *field.type));
  else if (field.type->size == 8) std::from_chars(cell.data(), end, *static_cast<int64_t*>(at));
  else std::from_chars(cell.data(), end, *static_cast<int*>(at));
}

static std::string ColumnsOf(const Table& table) {
  std::string columns = "owner";
  for (const Field& field : table.fields) columns += ", " + field.name;
  return columns;
}

std::vector<std::pair<std::string_view, std::string_view>>& Index::All() {
  static std::vector<std::pair<std::string_view, std::string_view>> all;
  return all;
}

void AnyRecords::MakeTable(Database& file, const Table& table) {
  const std::string name(table.name);
  std::set<std::string, std::less<>> there;
  for (const Database::Row& column : file.Run("select name from pragma_table_info(?)", {name})) there.insert(column[0]);
  const auto describe = [](const Field& field) {
    return field.name + (IsWhole(field) ? " integer not null default 0" : " text not null default ''");
  };
  if (there.empty()) {
    std::string columns;
    for (const Field& field : table.fields) columns += ", " + describe(field);
    file.Run(Format("create table {0} (owner integer{1}, primary key (owner, {2})) without rowid", name, columns,
                    table.fields[0].name));
  } else {
    for (const Field& field : table.fields)
      if (!there.contains(field.name)) file.Run(Format("alter table {0} add column {1}", name, describe(field)));
  }
  for (const auto& [indexed, columns] : Index::All())
    if (indexed == name) {
      std::string id = name + "_";
      std::ranges::copy_if(columns, std::back_inserter(id), [](char c) { return std::isalnum(uint8_t(c)); });
      file.Run(Format("create index if not exists {0} on {1} ({2})", id, name, columns));
    }
}

void AnyRecords::Load(Database& file, int player) {
  const Table& table = TableOfAll();
  file.Each(Format("select {0} from {1} where owner = ?", ColumnsOf(table), table.name), {std::to_string(player)},
            [&](const Database::Cells& cells) {
              int number = 0;
              std::from_chars(cells[1].data(), cells[1].data() + cells[1].size(), number);
              void* record = At(number);
              for (size_t i = 1; i < table.fields.size(); ++i) ReadCell(cells[i + 1], table.fields[i], record);
            });
}

void AnyRecords::Save(Database& file, int player) {
  const Table& table = TableOfAll();
  if (!changed_.empty()) {
    std::string marks;
    for (size_t i = 0; i < table.fields.size(); ++i) marks += ", ?";
    const std::string statement =
        Format("insert or replace into {0} ({1}) values (?{2})", table.name, ColumnsOf(table), marks);
    for (const int number : changed_) {
      Database::Row row{std::to_string(player)};
      for (const Field& field : table.fields) row.push_back(CellOf(At(number), field));
      file.Run(statement, row);
    }
  }
  const std::string statement = Format("delete from {0} where owner = ? and {1} = ?", table.name, table.fields[0].name);
  for (const int number : removed_) file.Run(statement, {std::to_string(player), std::to_string(number)});
  changed_.clear();
  removed_.clear();
}
}  // namespace server
