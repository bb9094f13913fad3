/*
 * Tests the smaller utilities: CSV reading, text functions, access to members by name, toggles
 * with values, and searches through the scene. The last two build real objects in the active
 * scene, so what one test leaves behind can show up in the other.
 */
#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "game/framework/utility/csv_utility.h"
#include "game/framework/utility/reflection_utility.h"
#include "game/framework/utility/string_utility.h"
#include "game/framework/utility/transform_extension.h"
#include "game/framework/utility/value_container.h"

namespace VX {
namespace {
using namespace HXBase::Utility;
using Row = std::vector<std::string>;

TEST(CsvUtility, ReadsRowsAndFields) {
  // Line breaks at the start and end add no row, but a blank line between rows gives a row with
  // one empty field. Quotes count only if they enclose a whole field, and then protect commas,
  // line breaks and outer spaces. A quote left open drops its entire row, here also the finished
  // field b.
  const struct {
    const char* text;
    ::CsvUtility::Rows rows;
  } cases[] = {
      {"a, \"b,c\" , \"d\"\"e\"", {{"a", "b,c", "d\"e"}}},
      {"\r\na\r\n\r\nb,\r\n\n", {{"a"}, {""}, {"b", ""}}},
      {"\"one\n\ntwo\",x\ny", {{"one\n\ntwo", "x"}, {"y"}}},
      {"\" kept \",　花　 ,\"\"", {{" kept ", "花", ""}}},
      {"\"a\"b,c", {{"\"a\"b", "c"}}},
      {"a \"b, c\" d", {{"a \"b", "c\" d"}}},
      {"a\nb,\"open\nc", {{"a"}}},
      {"", {{""}}},
      {",", {{"", ""}}},
      {"\xEF\xBB\xBF\"a\"", {{"a"}}},
  };
  // The text is printed on failure to show which case it was.
  for (const auto& c : cases) EXPECT_EQ(::CsvUtility::CsvToList(c.text), c.rows) << c.text;
  // Overlapping matches count: "aa" starts at 0 and at 1.
  EXPECT_EQ(::CsvUtility::countString("aaa", "aa"), 2);
}

TEST(StringUtility, CutsAndFiltersTexts) {
  EXPECT_EQ(StringUtility::AddCommaToString("1234567"), "1,234,567");
  // The length is a multiple of three, so this would show a comma wrongly put in front.
  EXPECT_EQ(StringUtility::AddCommaToString("123456"), "123,456");
  EXPECT_EQ(StringUtility::AddCommaToString("-123"), "-123");
  // Each of these characters takes three bytes, so counting bytes would split the text after the
  // first one.
  EXPECT_EQ(StringUtility::InsertStringsByInterval("花咲く道", 3, "/", false), "花咲く/道");
  EXPECT_EQ(StringUtility::InsertStringsByInterval("花咲", 0, "/", true), "花/咲");
  EXPECT_TRUE(StringUtility::IsNullOrWhiteSpace(" \n　"));
  // Dropped are the space, é, the emoji, the line feed, the byte that is no valid UTF-8, and ゔ,
  // which lies just behind the hiragana range.
  EXPECT_EQ(StringUtility::FilteringOriginalRegularExpression("A1 花é、ｱ★😀\n\xFF♪ゔ"), "A1花、ｱ★♪");
}

struct Song {
  int id = 7;
  std::string title = "花 \"道\"";
  std::optional<int> best;
  std::vector<int> levels{1, 2};
  FIELDS(Song, id, title, best, levels)
};

TEST(ReflectionUtility, FindsMembersByName) {
  using namespace Common::ReflectionUtility;
  Song song;
  EXPECT_EQ(ToStringFields(song), "<Song Log>\n[id] = 7\n[title] = 花 \"道\"\n[best] = Null\n[levels] = [1,2]\n");
  const std::vector<Value> values = GetValuesFromInstance(&song, {"title", "artist", "id"});
  // The answers keep the order and number of the names asked for, with an empty value for an
  // unknown one.
  EXPECT_EQ(values, (std::vector<Value>{song.title, Value(), 7}));
  EXPECT_TRUE(SetValueToInstance(&song, "id", 8));
  // A text isn't converted for an int member; the call fails and the 8 stays.
  EXPECT_FALSE(SetValueToInstance(&song, "id", "9"));
  EXPECT_FALSE(SetValueToInstance(&song, "artist", 9));
  EXPECT_EQ(song.id, 8);
  // Without an instance there is still one empty value per name.
  EXPECT_EQ(GetValuesFromInstance<Song>(nullptr, {"id"}), std::vector<Value>(1));
}

// SR has the number 4 but the position 2, so the test below would notice if positions were used.
enum class Rarity { N = 1, R = 2, SR = 4 };
NAMES(Rarity, N, R, SR)

TEST(ValueContainer, SwitchesItsToggle) {
  const auto value = GameObject::Make("Rare")->Add<ValueContainer>();
  value->SetValue(Rarity::SR);
  // Without a toggle this does nothing, and the value doesn't count as available.
  value->EqualAndActive(4);
  EXPECT_FALSE(value->IsValueAvailable());
  value->Object()->Add<Toggle>();
  const Value other = 3;
  for (const Value& same : {Value(4), Value("4"), Value(Rarity::SR)}) {
    // Switches the toggle off first, so that the next call has to switch it on again in each
    // round.
    value->EqualAndActive(other);
    EXPECT_FALSE(value->IsValueAvailable());
    value->ContainsAndActive({other, same});
    EXPECT_TRUE(value->IsValueAvailable());
  }
  // An object left in the scene would also turn up in the searches of the next test.
  value->Object()->DestroyNow();
}

TEST(TransformExtension, FindsHiddenThingsUnderActiveRoots) {
  const auto shown = GameObject::Make("Shown"), hidden = GameObject::Make("Hidden");
  const auto child = GameObject::Make("Child", shown), deep = GameObject::Make("Deep", child);
  const auto second = GameObject::Make("Second", shown);
  const auto below = deep->Add<ValueContainer>();
  hidden->Add<ValueContainer>();
  child->SetActive(false);
  hidden->SetActive(false);
  using Objects = std::vector<Ref<GameObject>>;
  EXPECT_EQ(TransformExtension::GetAllHierarchyGameObject(), (Objects{shown, child, deep, second}));
  EXPECT_EQ(TransformExtension::GetAllChildrenGameObjects(shown, false), (Objects{child, deep, second}));
  EXPECT_EQ(TransformExtension::GetComponentAll<ValueContainer>(), std::vector{below});
  // The roots of a scene aren't filtered, so the container on the inactive root is found as well.
  EXPECT_EQ(TransformExtension::GetComponents<ValueContainer>(Scene::Active()).size(), 2u);
}
}  // namespace
}  // namespace VX
