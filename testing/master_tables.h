// Master data of a test, in a folder of its own:
//
//   TestTables tables;
//   tables.Put<MasterCard>({{.CardId = 1001, .CharacterId = 3}, {.CardId = 1002}});
#pragma once

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/common.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "testing/folder.h"

namespace Live {
class TestTables : TestFolder, public CryptDatabase {
 public:
  ~TestTables() override {
    MasterDataDatabase::RemoveInstance();
    World::Step();
    Database::Remove(DbFilePath());  // all tests of a process share it
  }
  // All tables of this game, as they were packed.
  void PutAll() {
    MasterDataDatabase::RemoveInstance();
    Files::Copy(Files::BuiltIn("") + "/../served/" + ResourceManagerLogic::masterDataFileName, DbFilePath());
  }
  // Replaces one table.
  template <class Row> void Put(const std::vector<Row>& rows) {
    if (ExistTable<Row>()) Open().Run("drop table `" + Encrypt(TableOf<Row>().name) + "`");
    CreateTable<Row>();
    AllOrNothing([&] {
      for (const Row& row : rows) Insert(row);
    });
    MasterDataDatabase::RemoveInstance();
  }
  std::string DbFilePath() const override { return MasterDataDatabase::DB_FILEPATH(); }

 protected:
  std::vector<const Table*> Tables() const override { return {&TableOf<MasterCommon>()}; }
};
}  // namespace Live
