#include "game/framework/sqlite_database.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "testing/folder.h"

namespace VX {
namespace {
struct Card {
  std::string name;
  int level = 1;
  int first = 0;
  bool isDirty = false;
  FIELDS(Card, name, level, Plain(first), Unstored(isDirty))
};
struct CardName {
  static constexpr std::string_view tableName = "Card";  // fewer columns than the table has
  std::string name;
  int missing = 3;
  FIELDS(CardName, name, missing)
};

struct Cards : VX_SQLiteDatabase<Cards> {
  std::string DbFilePath() const override { return Files::Saved(name); }
  std::vector<const Table*> Tables() const override { return {&TableOf<Card>()}; }
  std::string name = "cards.db";
};
struct HiddenCards : VX_SQLiteDatabase<HiddenCards>, VX_SQliteDatabaseCrypt {
  std::string DbFilePath() const override { return Files::Saved("hidden.db"); }
  std::vector<const Table*> Tables() const override { return {&TableOf<Card>()}; }
  bool IsMemoryCache() const override { return true; }
  const VX_SQliteDatabaseCrypt* CryptLogic() const override { return this; }
  std::string Encrypt(std::string_view text) const override { return "x" + std::string(text.rbegin(), text.rend()); }
  std::string Decrypt(std::string_view text) const override { return {text.rbegin(), text.rend() - 1}; }
};

void End() {
  SingletonBase::RemoveAllSingleton();
  World::Step();
}

TEST(SQLiteDatabase, FindsChangesAndDeletesWhatIsMeant) {
  const TestFolder folder;
  auto& cards = *Cards::Instance();
  const std::string sly = "`a`'; delete from Card; --";
  cards.Insert(Card{.name = sly, .level = 2});
  for (int level = 1; level <= 5; ++level) cards.Insert(Card{.name = "b", .level = level});

  const auto found = cards.FetchOne<Card>({{"name", sly}, {"nothing", 1}});
  ASSERT_TRUE(found);
  EXPECT_TRUE(found->name == sly && found->level == 2);
  EXPECT_FALSE(cards.FetchOne<Card>({{"name", "b"}, {"level", 9}}));
  EXPECT_EQ(cards.Count<Card>({{"name", "b"}, {"level", std::vector{2, 3, 9}}}), 2);
  EXPECT_EQ(cards.Count<Card>({{"level", std::vector<int>()}}), 0);
  EXPECT_EQ(cards.Count<Card>({{"nothing", 1}}), 6);
  EXPECT_ANY_THROW(cards.Delete<Card>({{"nothing", 1}}));
  EXPECT_ANY_THROW(cards.Update(Card(), {}));

  cards.Update(Card{.name = "c", .level = 7}, {{"level", std::vector{4, 5}}});
  cards.DeleteSame(*found);
  cards.Delete<Card>({{"level", 1}});
  std::string names;
  for (const Card& card : cards.FetchAll<Card>()) names += card.name + std::to_string(card.level) + " ";
  EXPECT_EQ(names, "b2 b3 c7 c7 ");

  Database(cards.DbFilePath()).Run("UPDATE Card SET level = '12a' WHERE level = '2'");
  const int errors = LoggedErrors();
  const auto odd = cards.FetchOne<Card>({{"level", "12a"}});
  EXPECT_TRUE(odd->name == "b" && odd->level == 1);
  EXPECT_EQ(LoggedErrors(), errors + 1);
  EXPECT_EQ(cards.FetchAll<CardName>()[3].name, "c");
  EXPECT_EQ(cards.FetchAll<CardName>()[3].missing, 3);
  End();
}

TEST(SQLiteDatabase, FollowsItsFile) {
  const TestFolder folder;
  auto& cards = *Cards::Instance();
  cards.Insert(Card{.name = "first"});
  cards.name = "other.db";
  cards.Insert(Card{.name = "second"});
  // A download that takes the place of an open file.
  Files::Move(Files::Saved("other.db"), Files::Saved("cards.db"));
  EXPECT_EQ(cards.Count<Card>(), 0);
  cards.name = "cards.db";
  EXPECT_EQ(cards.FetchAll<Card>()[0].name, "second");
  End();
}

TEST(SQLiteDatabase, HidesAndKeepsResults) {
  const TestFolder folder;
  auto& cards = *HiddenCards::Instance();
  cards.Insert(Card{.name = "rose", .level = 12, .first = 2});
  const auto all = cards.FetchAll<Card>();
  EXPECT_TRUE(all[0].name == "rose" && all[0].level == 12 && all[0].first == 2);
  Database file(cards.DbFilePath());
  EXPECT_EQ(file.Run("SELECT xeman, xlevel, xtsrif FROM xdraC"), (std::vector<Database::Row>{{"xesor", "x21", "2"}}));

  file.Run("DELETE FROM xdraC");
  EXPECT_EQ(cards.FetchAll<Card>().List(), all.List());
  EXPECT_TRUE(cards.FetchAll<Card>({{"first", 2}}).empty());
  cards.CacheClear();
  EXPECT_TRUE(cards.FetchAll<Card>().empty());
  End();
}
}  // namespace
}  // namespace VX
