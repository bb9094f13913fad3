#include <sqlite3.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/core/long_frames.h"
#include "engine/developer.h"
#include "engine/files.h"
#include "engine/log.h"

namespace engine {
static sqlite3* Open(const std::string& path) {
  sqlite3* file = nullptr;
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
  if (const int code = sqlite3_open_v2(path.c_str(), &file, flags, nullptr)) {
    sqlite3_close(file);
    throw DatabaseError(Format("{0} cannot be opened: {1}", path, sqlite3_errstr(code)), code);
  }
  // If another thread or program is writing. SQLite itself would sleep longer each time, which makes frames late.
  const auto wait = [](void*, int times) {
    constexpr double most = 2;  // seconds
    thread_local double since = 0;
    if (!times) since = SteadyTime();
    std::this_thread::sleep_for(std::chrono::microseconds(500));
    return int(SteadyTime() < since + most);
  };
  sqlite3_busy_handler(file, wait, nullptr);
  // Keeps the write-ahead log and its index when the last connection closes, because a full disk may have no room for
  // new ones. The log is empty then: an old one would change a file that is put back from a copy.
  int stays = 1;
  sqlite3_file_control(file, "main", SQLITE_FCNTL_PERSIST_WAL, &stays);
  sqlite3_exec(file, "PRAGMA journal_size_limit = 0", nullptr, nullptr, nullptr);
  return file;
}

Database::Database(const std::string& path) {
  std::error_code ignored;  // opening the file reports the error
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  if (path.empty()) throw DatabaseError("a table file needs a name", SQLITE_CANTOPEN);
  file_ = Open(path);
  // When the disk has no room for the index of the log, this connection keeps it in memory, and no other one can use
  // the file meanwhile.
  sqlite3_exec(file_, "SELECT 1 FROM sqlite_master LIMIT 1", nullptr, nullptr, nullptr);
  if (sqlite3_extended_errcode(file_) != SQLITE_IOERR_SHMSIZE) return;
  sqlite3_close(file_);
  file_ = Open(path);
  sqlite3_exec(file_, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
}

Database::~Database() {
  for (const auto& [text, statement] : prepared_) sqlite3_finalize(statement);
  sqlite3_close(file_);
}

void Database::Throw(std::string_view statement) {
  throw DatabaseError(Format("{0}, in {1}", sqlite3_errmsg(file_), statement), sqlite3_errcode(file_));
}

sqlite3_stmt* Database::Prepared(std::string_view text) {
  if (const auto known = prepared_.find(text); known != prepared_.end()) return known->second;
  if (prepared_.size() >= 200)  // a busy statement is still used by a caller
    std::erase_if(prepared_, [](const auto& one) {
      return !sqlite3_stmt_busy(one.second) && (sqlite3_finalize(one.second), true);
    });
  sqlite3_stmt* made = nullptr;
  const char* rest = nullptr;
  if (sqlite3_prepare_v3(file_, text.data(), int(text.size()), SQLITE_PREPARE_PERSISTENT, &made, &rest)) Throw(text);
  const std::string_view more(rest, size_t(text.data() + text.size() - rest));
  if (!made || more.find_first_not_of(" \t\r\n;") != more.npos) {
    sqlite3_finalize(made);
    throw DatabaseError(Format("one statement at a time, not {0}", text), SQLITE_MISUSE);
  }
  return prepared_.emplace(text, made).first->second;
}

size_t Database::Cells::Count() const { return size_t(sqlite3_column_count(row_)); }
std::string_view Database::Cells::Name(size_t column) const { return sqlite3_column_name(row_, int(column)); }
std::string_view Database::Cells::operator[](size_t column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row_, int(column)));
  return text ? std::string_view(text, size_t(sqlite3_column_bytes(row_, int(column)))) : std::string_view();
}

void Database::Each(std::string_view text, const Row& values, const std::function<void(const Cells&)>& take) {
  const auto name = [&] { return std::string(text) + " in " + sqlite3_db_filename(file_, "main"); };
  const FramePart part("the statement", name);
  sqlite3_stmt* statement = Prepared(text);
  if (const int wanted = sqlite3_bind_parameter_count(statement); size_t(wanted) != values.size())
    throw DatabaseError(Format("{0} values for the {1} of {2}", values.size(), wanted, text), SQLITE_RANGE);
  for (size_t i = 0; i < values.size(); ++i)
    if (sqlite3_bind_text(statement, int(i) + 1, values[i].data(), int(values[i].size()), SQLITE_STATIC)) Throw(text);

  Cells cells;
  cells.row_ = statement;
  int code;
  try {
    while ((code = sqlite3_step(statement)) == SQLITE_ROW) take(cells);
  } catch (...) {
    sqlite3_reset(statement);
    throw;
  }
  const int failure = sqlite3_reset(statement);
  if (code != SQLITE_DONE || failure) Throw(text);
}

std::vector<Database::Row> Database::Run(std::string_view text, const Row& values) {
  std::vector<Row> rows;
  Each(text, values, [&](const Cells& cells) {
    Row& row = rows.emplace_back(cells.Count());
    for (size_t i = 0; i < row.size(); ++i) row[i] = cells[i];
  });
  return rows;
}

void Database::AllOrNothing(const std::function<void()>& work) {
  const bool isInner = depth_ > 0;
  Run(isInner ? "SAVEPOINT inner" : "BEGIN IMMEDIATE");
  ++depth_;
  try {
    work();
    Run(isInner ? "RELEASE inner" : "COMMIT");
    --depth_;
  } catch (...) {
    --depth_;
    // Some errors, like a full disk, have already rolled back the transaction.
    if (!sqlite3_get_autocommit(file_)) {
      sqlite3_exec(file_, isInner ? "ROLLBACK TO inner; RELEASE inner" : "ROLLBACK", nullptr, nullptr, nullptr);
    }
    throw;
  }
}

bool Database::IsIntact() {
  try {
    const std::vector<Row> found = Run("PRAGMA integrity_check");
    if (found == std::vector<Row>{{"ok"}}) return true;
    for (const Row& row : found) LogError("{0} is damaged: {1}", sqlite3_db_filename(file_, nullptr), row[0]);
  } catch (const DatabaseError& error) {
    if (error.code != SQLITE_CORRUPT && error.code != SQLITE_NOTADB) throw;
    LogError("{0} is damaged: {1}", sqlite3_db_filename(file_, nullptr), error.what());
  }
  return false;
}

bool Database::HasMoved() {
  int hasMoved = 0;
  sqlite3_file_control(file_, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
  return hasMoved;
}

int Database::Version() { return std::stoi(Run("PRAGMA user_version")[0][0]); }
void Database::SetVersion(int version) {
  const std::string statement = Format("PRAGMA user_version = {0}", version);
  if (sqlite3_exec(file_, statement.c_str(), nullptr, nullptr, nullptr)) Throw(statement);
}

void Database::CopyFrom(Database& other) {
  sqlite3_backup* copy = sqlite3_backup_init(file_, "main", other.file_, "main");
  if (!copy) Throw("a copy");
  const int code = sqlite3_backup_step(copy, -1);
  if (sqlite3_backup_finish(copy)) Throw("a copy");
  if (code != SQLITE_DONE)
    throw DatabaseError(Format("no copy: {0}", sqlite3_errstr(code)), code);  // the file is locked
}

bool Database::Remove(const std::string& path) {
  // The journal is deleted last, because it is harmless without its database.
  return Files::Remove(path) && Files::Remove(path + "-journal") && Files::Remove(path + "-wal") &&
         Files::Remove(path + "-shm");
}
}  // namespace engine
