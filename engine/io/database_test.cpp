#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/log.h"
#include "testing/folder.h"

using namespace engine;
using Rows = std::vector<Database::Row>;

namespace {
TEST(Database, BindsWhatItIsGiven) {
  const TestFolder folder;
  Database file(Files::Saved("saves/flags.db"));
  file.Run("CREATE TABLE flags (name TEXT, count INTEGER)");
  const std::string sly = std::string("'); DROP TABLE flags; --") + '\0' + "花";
  for (const std::string& name : {sly, std::string("b")}) file.Run("INSERT INTO flags VALUES (?, ?)", {name, "7"});
  file.Run("INSERT INTO flags VALUES (NULL, 2.5)");
  EXPECT_EQ(file.Run("SELECT name, count + 1 FROM flags ORDER BY rowid"), (Rows{{sly, "8"}, {"b", "8"}, {"", "3.5"}}));
  EXPECT_EQ(file.Run("SELECT count FROM flags WHERE name = ?", {sly}), (Rows{{"7"}}));
}

TEST(Database, AnswersWhoeverAsksForMoreInTheMidstOfRows) {
  const TestFolder folder;
  Database file(Files::Saved("a.db"));
  file.Run("CREATE TABLE t (key TEXT)");
  for (const char* key : {"a", "b", "c"}) file.Run("INSERT INTO t VALUES (?)", {key});
  std::string keys;
  file.Each("SELECT key FROM t", {}, [&](const Database::Cells& row) {
    keys += row[0];
    for (int i = 0; i < 300; ++i) file.Run(Format("SELECT {0}", i));
    keys += row[0];
  });
  EXPECT_EQ(keys, "aabbcc");
}

TEST(Database, GoesOnAfterAnError) {
  const TestFolder folder;
  Database file(Files::Saved("a.db"));
  file.Run("CREATE TABLE t (key TEXT UNIQUE)");
  file.Run("INSERT INTO t VALUES (?)", {"a"});
  const auto codeOf = [&](std::string_view statement, const Database::Row& values = {}) {
    try {
      file.Run(statement, values);
    } catch (const DatabaseError& error) {
      return error.code;
    }
    return 0;
  };
  EXPECT_EQ(codeOf("INSERT INTO t VALUES (?)", {"a"}), 19);  // SQLITE_CONSTRAINT
  EXPECT_EQ(codeOf("INSERT INTO t VALUES (?)", {"b"}), 0);
  EXPECT_NE(codeOf("INSERT INTO t VALUES (?)"), 0);
  EXPECT_NE(codeOf("INSERT INTO t VALUES ('c'); DELETE FROM t"), 0);
  EXPECT_NE(codeOf("SELECT nothing"), 0);
  EXPECT_EQ(file.Run("SELECT count(*) FROM t"), (Rows{{"2"}}));
  EXPECT_THROW(Database(""), DatabaseError);
  EXPECT_THROW(Database(folder.path), DatabaseError);
}

TEST(Database, KeepsAllOrNothing) {
  const TestFolder folder;
  Database file(Files::Saved("a.db")), other(Files::Saved("a.db"));
  file.Run("CREATE TABLE t (key TEXT)");
  const auto add = [&](const char* key) { file.Run("INSERT INTO t VALUES (?)", {key}); };
  file.AllOrNothing([&] {
    add("a");
    EXPECT_EQ(other.Run("SELECT * FROM t"), Rows());
    EXPECT_ANY_THROW(file.AllOrNothing([&] {
      add("b");
      Fail("inside");
    }));
    file.AllOrNothing([&] { add("c"); });
  });
  EXPECT_EQ(other.Run("SELECT * FROM t"), (Rows{{"a"}, {"c"}}));
  EXPECT_ANY_THROW(file.AllOrNothing([&] {
    file.AllOrNothing([&] { add("d"); });
    Fail("at the end");
  }));
  add("e");
  EXPECT_EQ(other.Run("SELECT * FROM t"), (Rows{{"a"}, {"c"}, {"e"}}));
}

TEST(Database, KnowsWhetherItIsIntact) {
  const TestFolder folder;
  const std::string path = Files::Saved("a.db");
  {
    Database file(path);
    file.Run("CREATE TABLE t (key TEXT UNIQUE)");
    file.AllOrNothing([&] {
      for (int i = 0; i < 1000; ++i) file.Run("INSERT INTO t VALUES (?)", {"row " + std::to_string(i)});
    });
    EXPECT_TRUE(file.IsIntact());
  }
  std::string bytes = *Files::Read(path);
  bytes.replace(bytes.size() / 2, 3000, 3000, 'x');
  Files::Write(path, bytes);
  EXPECT_FALSE(Database(path).IsIntact());
  Files::Write(path, std::string(5000, 'x'));
  EXPECT_FALSE(Database(path).IsIntact());
}
}  // namespace
