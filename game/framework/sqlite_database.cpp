#include "game/framework/sqlite_database.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstring>
#include <filesystem>
#include <random>

#include "engine/job.h"
#include "engine/log.h"
#include "game/framework/sqlite_manager.h"

namespace VX {
// The names of a class's table and columns as they stand in the file.
struct VX_SQLiteDatabaseImple::TableText {
  std::string name;
  std::vector<const Field*> fields;
  std::vector<std::string> columns;  // beside them
  std::string insert, update;
  int stamp = 0;
};
static std::atomic<int> lastStamp = 0;
struct VX_SQLiteDatabaseImple::Condition {
  std::string text;  // empty, or "where ..."
  Database::Row values;
};

VX_SQLiteDatabaseImple::VX_SQLiteDatabaseImple() = default;
VX_SQLiteDatabaseImple::~VX_SQLiteDatabaseImple() = default;

// ---- the main file and its mirror

std::string VX_SQLiteDatabaseImple::SlaveDbFilePath() const {
  const std::filesystem::path path = DbFilePath();
  return path.parent_path() / (path.stem().string() + "_s" + path.extension().string());
}

static int64_t SizeOf(const std::string& path) {
  std::error_code missing;
  const auto size = std::filesystem::file_size(path, missing);
  return missing ? 0 : int64_t(size);
}
int64_t VX_SQLiteDatabaseImple::GetDatabaseSize() const { return SizeOf(DbFilePath()); }
int64_t VX_SQLiteDatabaseImple::GetSlaveDatabaseSize() const { return SizeOf(SlaveDbFilePath()); }

// With a log that SQLite writes ahead, a write has survived the end of the program as soon as it is made, and no frame
// waits for the disk. On a full disk the file stays as it is. This takes a connection of its own: when the disk has
// room for the change but not for the log, only a new one can read the file.
static void WriteAhead(const std::string& path) try {
  Database(path).Run("PRAGMA journal_mode = WAL");
} catch (const DatabaseError&) {
  LogException("a log for saved data");
}

Database& VX_SQLiteDatabaseImple::Open() {
  if (depth_) return *open_;
  const std::string path = DbFilePath();
  auto& manager = *VX_SQLiteManager::Instance();
  if (Database* open = manager.FindDbConnection(path)) return *open;

  Assert(!path.empty(), "DbFilePath is empty invalid.");
  if (Tables().empty()) Assert(Files::Exists(path), "db file not exit: {0}", path);
  if (UseSlave()) CheckDatabase();
  stamp_ = ++lastStamp;
  if (UseSlave()) WriteAhead(path);
  Database& file = manager.GetDbConnection(path);
  if (UseSlave() && file.Run("PRAGMA journal_mode")[0][0] == "wal") {
    // EmptyLog waits for the disk in place of this thread.
    file.Run("PRAGMA synchronous = OFF");
    file.Run("PRAGMA wal_autocheckpoint = 0");
  }
  try {
    // All or none: a file without tables counts as empty.
    std::vector<const Table*> missing = Tables();
    std::erase_if(missing, [&](const Table* table) { return ExistTable(*table); });
    if (!missing.empty())
      AllOrNothing([&] {
        for (const Table* table : missing) MakeTable(*table);
      });
  } catch (...) {
    manager.Close(path);
    throw;
  }
  return file;
}

void VX_SQLiteDatabaseImple::ReadFrom(Database& file, const std::function<void()>& read) {
  const struct Reading {
    Reading(VX_SQLiteDatabaseImple& me, Database& file) : me(me), before(std::exchange(me.open_, &file)) {
      ++me.depth_;
    }
    ~Reading() {
      --me.depth_;
      me.open_ = before;
    }
    VX_SQLiteDatabaseImple& me;
    Database* const before;
  } reading(*this, file);
  read();
}

VX_SQLiteDatabaseImple::Contents VX_SQLiteDatabaseImple::Probe(const std::string& path) {
  if (!Files::Exists(path)) return {};
  Database file(path);
  if (!file.IsIntact()) return {.tables = -1};
  int tables = 0;
  for (const Table* table : Tables()) {
    std::vector<std::string> missing = TextOf(*table).columns;  // a damaged name is still a name
    for (const Database::Row& column : file.Run("SELECT name FROM pragma_table_info(?)", {TextOf(*table).name}))
      std::erase(missing, "`" + column[0] + "`");
    tables += missing.empty();
  }
  return {tables, tables ? file.Version() : 0};
}

void VX_SQLiteDatabaseImple::CheckDatabase() {
  const std::string main = DbFilePath(), slave = SlaveDbFilePath();
  Assert(!slave.empty(), "SlaveDbFilePath is empty invalid.");
  VX_SQLiteManager::Instance()->Close(main);
  VX_SQLiteManager::Instance()->Close(slave);
  const Contents inMain = Probe(main), inSlave = Probe(slave);
  if (inMain == inSlave && inMain.tables >= 0) return;
  if (inMain.tables <= 0 && inSlave.tables <= 0) {
    // Neither file can be restored. Both are renamed, so that the next use creates new ones.
    for (const std::string& path : {main, slave}) {
      if (Files::Exists(path)) Files::Move(path, path + ".broken");
      Database::Remove(path);
    }
    Fail("database broken.");
  }

  const bool isMain = inMain.tables < inSlave.tables;
  const std::string which = isMain ? "main" : "slave";
  const std::string &to = isMain ? main : slave, &from = isMain ? slave : main;
  try {
    if (std::min(inMain.tables, inSlave.tables) < 0) {
      LogError("{0} db broken.", which);
      Database::Remove(to);
    }
    Database source(from);
    Database(to).CopyFrom(source);
    LogWarning("{0} db restore success.", which);
  } catch (const std::exception& error) {
    LogError("{0} db restore failed. {1}", which, error.what());
    if (isMain) throw;  // the database works without its mirror, and the next write tries again
  }
}

// Copies the log to the file and empties it, so that a damaged or lost log costs nothing that was saved before. Saves
// can go on while this waits for the disk; those that come meanwhile have a call of their own.
static void EmptyLog(Database& file) {
  const Database::Row log = file.Run("PRAGMA wal_checkpoint")[0];
  const bool isCopied = log[1] == log[2];
  if (isCopied) file.Run("PRAGMA wal_checkpoint(TRUNCATE)");
}

// Returns the work of another thread, which makes the writes safe from power failures and repeats them in the mirror.
// Versions are random numbers, so that a version that only one file has kept never equals a later one.
static std::function<void()> Follow(Database& file, const std::string& path, const std::string& slavePath,
                                    auto writes) {
  const int from = file.Version(), to = int(std::random_device()());
  file.SetVersion(to);
  return [=, writes = std::move(writes)] {
    try {
      std::optional<Database> main;
      if (Files::Exists(path)) EmptyLog(main.emplace(path));
      Database slave(slavePath);
      bool isNext = false;
      slave.AllOrNothing([&] {
        isNext = slave.Version() == from;
        if (!isNext) return;
        for (const auto& write : writes) slave.Run(write.statement, write.values);
        slave.SetVersion(to);
      });
      if (!isNext && main) slave.CopyFrom(*main);
    } catch (const std::exception& error) {
      LogError("slave db is behind: {0}", error.what());  // the main file keeps its writes
    }
  };
}

void VX_SQLiteDatabaseImple::AllOrNothing(const std::function<void()>& work) {
  Database& file = Open();
  const size_t before = writes_.size();
  std::function<void()> follow;
  open_ = &file;
  ++depth_;
  try {
    file.AllOrNothing([&] {
      work();
      if (depth_ == 1 && !writes_.empty())
        follow = Follow(file, DbFilePath(), SlaveDbFilePath(), std::exchange(writes_, {}));
    });
    --depth_;
  } catch (...) {
    --depth_;
    writes_.resize(before);
    stamp_ = ++lastStamp;
    throw;
  }
  if (follow) WriteLater(std::move(follow));
}

void VX_SQLiteDatabaseImple::Run(const Table& table, const std::string& statement, Database::Row values) {
  texts_[&table].stamp = ++lastStamp;
  if (!UseSlave()) {
    Open().Run(statement, values);
  } else if (!depth_) {
    AllOrNothing([&] { Run(table, statement, std::move(values)); });
  } else {
    open_->Run(statement, values);
    writes_.push_back({statement, std::move(values)});
  }
}

int VX_SQLiteDatabaseImple::Stamp(const Table& table) {
  Open();
  return std::max(stamp_, TextOf(table).stamp);
}

// ---- names, cells and conditions

std::string VX_SQLiteDatabaseImple::Encrypt(std::string text, const Field* field) const {
  const VX_SQliteDatabaseCrypt* crypt = CryptLogic();
  return crypt && !(field && field->mark == Mark::Plain) ? crypt->Encrypt(text) : std::move(text);
}
std::string VX_SQLiteDatabaseImple::Decrypt(std::string_view text, const Field* field) const {
  const VX_SQliteDatabaseCrypt* crypt = CryptLogic();
  return crypt && !(field && field->mark == Mark::Plain) ? crypt->Decrypt(text) : std::string(text);
}

const VX_SQLiteDatabaseImple::TableText& VX_SQLiteDatabaseImple::TextOf(const Table& table) {
  TableText& text = texts_[&table];
  if (!text.name.empty()) return text;
  Assert(!table.name.empty(), "VX_SqliteTableNameAttribute is not set tableName.");
  std::string columns, marks, sets;
  for (const Field& field : table.fields) {
    if (field.mark == Mark::Unstored) continue;
    const std::string column = "`" + Encrypt(field.name) + "`";
    const char* comma = columns.empty() ? "" : ", ";
    columns += comma + column;
    marks += std::string(comma) + "?";
    sets += comma + column + " = ?";
    text.fields.push_back(&field);
    text.columns.push_back(column);
  }
  text.name = Encrypt(std::string(table.name));
  text.insert = "insert into `" + text.name + "` (" + columns + ") values (" + marks + ")";
  text.update = "update `" + text.name + "` set " + sets;
  return text;
}

static std::string CellOf(const void* record, const Field& field) {
  if (field.type->kind == Type::Text) return *static_cast<const std::string*>(field.In(record));
  return WriteJson(field.In(record), *field.type);
}
static bool ReadWhole(std::string_view text, void* into, const Type& type) {
  int64_t whole = 0;
  const char* end = text.data() + text.size();
  const auto [at, error] = std::from_chars(text.data(), end, whole);
  const int above = 64 - 8 * int(type.size);
  const int64_t kept =
      type.isUnsigned ? int64_t(uint64_t(whole) << above >> above) : int64_t(uint64_t(whole) << above) >> above;
  if (error != std::errc() || at != end || kept != whole) return false;
  std::memcpy(into, &whole, type.size);
  return true;
}

VX_SQLiteDatabaseImple::Condition VX_SQLiteDatabaseImple::GetWhereQueryStr(const Table& table, const WhereDic& where) {
  const TableText& text = TextOf(table);
  Condition condition;
  for (const WhereTest& test : where) {
    const auto found = std::find_if(text.fields.begin(), text.fields.end(),
                                    [&](const Field* field) { return field->name == test.field; });
    if (found == text.fields.end()) continue;
    condition.text += condition.text.empty() ? "where " : " AND ";
    condition.text += text.columns[size_t(found - text.fields.begin())] + (test.isList ? " IN (" : " = ?");
    for (const CellText& value : test.values) {
      if (test.isList) condition.text += &value == &test.values.front() ? "?" : ", ?";
      condition.values.push_back(Encrypt(value.text, *found));
    }
    if (test.isList) condition.text += ")";  // an empty list matches nothing
  }
  return condition;
}
WhereDic VX_SQLiteDatabaseImple::CreateWhereDic(const Table& table, const void* record) const {
  WhereDic where;
  for (const Field& field : table.fields)
    if (field.mark != Mark::Unstored) where.emplace_back(field.name, CellOf(record, field));
  return where;
}

// ---- tables and records

bool VX_SQLiteDatabaseImple::ExistTable(const Table& table) {
  return !Open().Run("select name from sqlite_master where type = 'table' and name = ?", {TextOf(table).name}).empty();
}
void VX_SQLiteDatabaseImple::MakeTable(const Table& table) {
  const TableText& text = TextOf(table);
  Assert(!text.fields.empty(), "a table without columns");
  std::string columns;
  for (const std::string& column : text.columns) columns += (columns.empty() ? "" : ",") + column + " TEXT";
  Run(table, "create table `" + text.name + "`(" + columns + ")", {});
}
bool VX_SQLiteDatabaseImple::CreateTable(const Table& table) {
  try {
    MakeTable(table);
    return true;
  } catch (const std::exception& error) {
    LogError("{0}", error.what());
    return false;
  }
}

// Logs the statement that failed, without its values.
template <class Call> static auto Telling(std::string_view pattern, const std::string& statement, Call call) {
  try {
    return call();
  } catch (const std::exception&) {
    LogError(pattern, statement);
    throw;
  }
}

void VX_SQLiteDatabaseImple::InsertRow(const Table& table, const void* record) {
  const TableText& text = TextOf(table);
  Database::Row values;
  values.reserve(text.fields.size());
  for (const Field* field : text.fields) values.push_back(Encrypt(CellOf(record, *field), field));
  Telling("insert failed. sql : {0}", text.insert, [&] { Run(table, text.insert, std::move(values)); });
}

void VX_SQLiteDatabaseImple::UpdateRows(const Table& table, const void* record, const WhereDic& where) {
  const TableText& text = TextOf(table);
  const Condition condition = GetWhereQueryStr(table, where);
  if (!Assert(!condition.text.empty(), "afterQuery query is empty.")) Fail("after query is null.");
  Database::Row values;
  for (const Field* field : text.fields) values.push_back(Encrypt(CellOf(record, *field), field));
  values.insert(values.end(), condition.values.begin(), condition.values.end());
  const std::string statement = text.update + " " + condition.text;
  Telling("update failed. sql : {0}", statement, [&] { Run(table, statement, std::move(values)); });
}

void VX_SQLiteDatabaseImple::DeleteRows(const Table& table, const WhereDic& where) {
  Condition condition = GetWhereQueryStr(table, where);
  if (!Assert(!condition.text.empty(), "deleteQuery is empty.")) Fail("deleteQuery is empty.");
  const std::string statement = "delete from `" + TextOf(table).name + "` " + condition.text;
  Telling("delete failed. sql : {0}", statement, [&] { Run(table, statement, std::move(condition.values)); });
}

int VX_SQLiteDatabaseImple::CountRows(const Table& table, const WhereDic& where) {
  const Condition condition = GetWhereQueryStr(table, where);
  const std::string statement = "select count(*) from `" + TextOf(table).name + "` " + condition.text;
  return Telling("count failed. sql : {0}", statement,
                 [&] { return std::stoi(Open().Run(statement, condition.values)[0][0]); });
}

std::shared_ptr<void> VX_SQLiteDatabaseImple::Fetch(const Table& table, const WhereDic& where, std::string_view end,
                                                    const ListType& type) {
  Condition condition = GetWhereQueryStr(table, where);
  condition.text += end;
  if (!IsMemoryCache()) return Read(table, condition, type);
  std::string key = TextOf(table).name + condition.text;
  for (const std::string& value : condition.values) (key += '\0') += value;
  std::shared_ptr<void>& list = cache_[key];
  if (!list) list = Read(table, condition, type);
  return list;
}

std::shared_ptr<void> VX_SQLiteDatabaseImple::Read(const Table& table, const Condition& condition,
                                                   const ListType& type) {
  const std::shared_ptr<void> list = type.make();
  std::vector<const Field*> fields;  // one for each column of the file; none for a column without a field
  const std::string statement = "select * from `" + TextOf(table).name + "` " + condition.text;
  Open().Each(statement, condition.values, [&](const Database::Cells& cells) {
    for (size_t i = fields.size(); i < cells.Count(); ++i) {
      const Field* field = FieldOf(table, Decrypt(cells.Name(i)));
      fields.push_back(field && field->mark != Mark::Unstored ? field : nullptr);
    }
    void* record = type.add(list.get());
    for (size_t i = 0; i < fields.size(); ++i) {
      const Field* field = fields[i];
      if (!field) continue;
      if (!cells[i].data()) Fail(Format("{0}.{1} is NULL", table.name, field->name));
      std::string text = Decrypt(cells[i], field);
      if (field->type->kind == Type::Text) {
        *static_cast<std::string*>(field->In(record)) = std::move(text);
      } else if (field->type->kind == Type::Whole ? !ReadWhole(text, field->In(record), *field->type)
                                                  : !ReadJson(text, {}, field->In(record), *field->type)) {
        LogError("parse failed. column name : {0}, valueStr : {1}, row.Value : {2}", field->name, text, cells[i]);
      }
    }
  });
  return list;
}
}  // namespace VX
