// Records in an SQLite file: a table for each class, with a column of text for each of its fields.
//
//   struct LocalAssetData {
//     std::string key, hash;
//     FIELDS(LocalAssetData, key, hash)
//   };
//   class LocalFileDatabase : public VX_SQLiteDatabase<LocalFileDatabase> {
//     std::string DbFilePath() const override { return Files::Saved("rd"); }
//     std::vector<const Table*> Tables() const override { return {&TableOf<LocalAssetData>()}; }
//   };
//
//   const auto files = LocalFileDatabase::Instance();
//   files->Insert(LocalAssetData{key, hash});
//   for (const LocalAssetData& file : files->FetchAll<LocalAssetData>()) total += Size(file.key);
//   if (const auto file = files->FetchOne<LocalAssetData>({{"key", key}})) Compare(file->hash);
//
// Errors are exceptions. Several writes inside one AllOrNothing are hundreds of times as fast as single ones.
#pragma once

#include <memory>
#include <unordered_map>

#include "engine/fields.h"
#include "engine/files.h"
#include "game/framework/singleton.h"

namespace VX {
// The text of a cell, made from a text or a number.
struct CellText {
  CellText(std::string value) : text(std::move(value)) {}
  CellText(std::string_view value) : text(value) {}
  CellText(const char* value) : text(value) {}
  CellText(bool value) : text(value ? "true" : "false") {}
  template <WholeNumber T> CellText(T value) : text(std::to_string(int64_t(value))) {}
  std::string text;
};

// A condition of a query: {{"category", 3}, {"level", std::vector{1, 2}}} selects the records of the third category
// with one of these levels. An empty condition selects all records. Names that are not fields of the record are
// ignored.
struct WhereTest {
  WhereTest(std::string_view field, CellText value) : field(field), values{std::move(value)} {}
  template <class T> WhereTest(std::string_view field, const std::vector<T>& anyOf)
      : field(field), values(anyOf.begin(), anyOf.end()), isList(true) {}
  std::string_view field;
  std::vector<CellText> values;
  bool isList = false;
};
using WhereDic = std::vector<WhereTest>;

// The result of FetchAll. Copies share one list, which is constant.
template <class T> class Records {
 public:
  explicit Records(std::shared_ptr<const std::vector<T>> list) : list_(std::move(list)) {}
  auto begin() const { return list_->begin(); }
  auto end() const { return list_->end(); }
  size_t size() const { return list_->size(); }
  bool empty() const { return list_->empty(); }
  const T& operator[](size_t index) const { return (*list_)[index]; }
  const std::shared_ptr<const std::vector<T>>& List() const { return list_; }

 private:
  std::shared_ptr<const std::vector<T>> list_;
};

// The cipher for names and cells in the file. Equal texts give equal results, which contain no quotes.
class VX_SQliteDatabaseCrypt {
 public:
  virtual ~VX_SQliteDatabaseCrypt() = default;
  virtual std::string Encrypt(std::string_view text) const = 0;
  virtual std::string Decrypt(std::string_view text) const = 0;
};

// The operations of all databases. The first use opens the file, checks it and creates its tables; so does the first
// use after the file was removed or replaced.
class VX_SQLiteDatabaseImple {
 public:
  VX_SQLiteDatabaseImple();
  virtual ~VX_SQLiteDatabaseImple();

  template <class T> Records<T> FetchAll(const WhereDic& where = {}) {
    return Records<T>(std::static_pointer_cast<const std::vector<T>>(Fetch(TableOf<T>(), where, "", listOf<T>)));
  }
  // The first record that matches; none when there is no such record.
  template <class T> std::shared_ptr<const T> FetchOne(const WhereDic& where) {
    const auto list = std::static_pointer_cast<const std::vector<T>>(Fetch(TableOf<T>(), where, " limit 1", listOf<T>));
    return list->empty() ? nullptr : std::shared_ptr<const T>(list, list->data());
  }
  template <class T> int Count(const WhereDic& where = {}) { return CountRows(TableOf<T>(), where); }

  template <class T> void Insert(const T& record) { InsertRow(TableOf<T>(), &record); }
  // Update overwrites every matching record, and Delete removes it. Neither accepts an empty condition.
  template <class T> void Update(const T& record, const WhereDic& where) { UpdateRows(TableOf<T>(), &record, where); }
  template <class T> void Delete(const WhereDic& where) { DeleteRows(TableOf<T>(), where); }
  // Deletes the records that equal this one in every field.
  template <class T> void DeleteSame(const T& record) {
    DeleteRows(TableOf<T>(), CreateWhereDic(TableOf<T>(), &record));
  }

  // A transaction: the writes of `work` are kept when it returns and undone when it throws. Calls may be nested.
  void AllOrNothing(const std::function<void()>& work);

  template <class T> bool ExistTable() { return ExistTable(TableOf<T>()); }
  // False: it failed, and the log has the reason.
  template <class T> bool CreateTable() { return CreateTable(TableOf<T>()); }

  int64_t GetDatabaseSize() const;  // in bytes
  int64_t GetSlaveDatabaseSize() const;
  void CacheClear() { cache_.clear(); }
  // A number that differs whenever records of this class may have changed. Callers that cache records compare it.
  template <class T> int Stamp() { return Stamp(TableOf<T>()); }

  virtual std::string DbFilePath() const = 0;
  virtual std::string SlaveDbFilePath() const;  // usually "lsd_s" for "lsd"

 protected:
  // Whether a mirror file receives every write. It replaces the main file when that is lost or damaged.
  virtual bool UseSlave() const { return false; }
  virtual const VX_SQliteDatabaseCrypt* CryptLogic() const { return nullptr; }
  // Whether results are cached. This suits files that are only read.
  virtual bool IsMemoryCache() const { return false; }
  // The tables that a new file receives. A database without any does not create its file.
  virtual std::vector<const Table*> Tables() const { return {}; }
  // The field for a column of the file. A class overrides this when its file names the columns differently. None: the
  // column is ignored.
  virtual const Field* FieldOf(const Table& table, std::string_view column) const { return table.Find(column); }

  Database& Open();
  // While `read` runs, queries use this connection: that of the mirror, or on a worker thread a separate one.
  void ReadFrom(Database& file, const std::function<void()>& read);

 private:
  struct TableText;
  struct Condition;
  struct Write {
    std::string statement;
    Database::Row values;
  };
  struct Contents {
    int tables = 0;  // -1: the file is damaged
    int version = 0;
    bool operator==(const Contents&) const = default;
  };
  struct ListType {
    std::shared_ptr<void> (*make)();
    void* (*add)(void* list);
  };
  template <class T> static constexpr ListType listOf{
      []() -> std::shared_ptr<void> { return std::make_shared<std::vector<T>>(); },
      [](void* list) -> void* { return &static_cast<std::vector<T>*>(list)->emplace_back(); }};

  std::shared_ptr<void> Fetch(const Table& table, const WhereDic& where, std::string_view end, const ListType& type);
  std::shared_ptr<void> Read(const Table& table, const Condition& condition, const ListType& type);
  int CountRows(const Table& table, const WhereDic& where);
  void InsertRow(const Table& table, const void* record);
  void UpdateRows(const Table& table, const void* record, const WhereDic& where);
  void DeleteRows(const Table& table, const WhereDic& where);
  int Stamp(const Table& table);
  bool ExistTable(const Table& table);
  bool CreateTable(const Table& table);
  void MakeTable(const Table& table);
  WhereDic CreateWhereDic(const Table& table, const void* record) const;
  Condition GetWhereQueryStr(const Table& table, const WhereDic& where);

  const TableText& TextOf(const Table& table);
  std::string Encrypt(std::string text, const Field* field = nullptr) const;
  std::string Decrypt(std::string_view text, const Field* field = nullptr) const;
  void Run(const Table& table, const std::string& statement, Database::Row values);
  void CheckDatabase();
  Contents Probe(const std::string& path);

  std::unordered_map<const Table*, TableText> texts_;
  std::unordered_map<std::string, std::shared_ptr<void>> cache_;
  Database* open_ = nullptr;   // during AllOrNothing
  std::vector<Write> writes_;  // the writes since then, for the mirror
  int depth_ = 0;
  int stamp_ = 0;
};

// A database as a singleton. `Base` may extend the operations of all databases.
template <class S, class Base = VX_SQLiteDatabaseImple> class VX_SQLiteDatabase : public Singleton<S>, public Base {
 protected:
  void OnInitialize() override {
    if (this->UseSlave()) this->Open();  // damage is noticed at the start
  }
  void OnFinalize() override { this->CacheClear(); }
};
}  // namespace VX
