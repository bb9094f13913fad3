/*
 * Runs MessageManager against a test server: built-in texts, downloads, stories that replace each
 * other, and variables. Offer packs texts and puts them on the server, StepUntil lets the
 * downloads go on, and the tests then look at what the dictionaries answer. A text that begins
 * with '<' is the placeholder for an unknown id.
 */
#include "game/data/texts/message_file.h"

#include <gtest/gtest.h>

#include "engine/archive.h"

#include "game/data/config/game_const.h"
#include "game/data/settings/local_data_manager.h"
#include "game/framework/settings.h"
#include "testing/resource_server.h"

namespace Live {
namespace {
using Load = MessageManager::LoadMessageType;
using enum MessageManager::MessageType;

struct Messages : testing::Test {
  TestFolder folder;
  ResourceServer server;
  MessageManager& messages = *MessageManager::Instance();
  // This body runs before the members are destroyed, so the singletons go while the folder and the
  // server still exist.
  ~Messages() override {
    MessageManager::RemoveInstance();
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }

  // Gives the bytes of an archive that holds the text, in the form in which Offer puts them on the
  // server.
  static std::string Packed(std::string_view text) {
    const std::string file = Files::Saved("text"), archive = Files::Saved("archive");
    Files::Write(file, text);
    Archive::Pack({file}, archive, VX::Settings::Get().archivePassword);
    return *Files::Read(archive);
  }
  void Offer(const std::vector<std::pair<std::string, std::string>>& texts) {
    for (const auto& [key, text] : texts) server.Put(key, Packed(text));
    ASSERT_TRUE(server.BringUpToDate());
  }
  std::string Text(const char* id) const { return messages.GetRawMessage(id); }
};

TEST_F(Messages, ComeWithTheProgramInBothLanguages) {
  for (const GameConst::Language language : {GameConst::Language::Taiwan, GameConst::Language::Japanese}) {
    LocalDataManager::Instance()->localData.settingData.language = language;
    messages.InitializeStreamingAssets();
    EXPECT_EQ(Text("WRD80001111"), language == GameConst::Language::Taiwan ? "取消" : "キャンセル");
    // An item type may lack an id for its term or unit, but an id that it has must lead to a text
    // in both languages.
    for (int i = 1; i <= 21; ++i)
      for (const auto id : {GameConst::GetItemGeneralTermWrdId(ItemType(i)), GameConst::GetItemUnitWrdId(ItemType(i))})
        EXPECT_TRUE(id.empty() || !messages.GetRawMessage(id).starts_with('<')) << id;
  }
  EXPECT_EQ(Text(""), "<Empty Message (Key: Null)>");
  EXPECT_EQ(Text("WRD"), "<Empty Message (Key: WRD)>");
  // The id is known, but only to the system dictionary.
  EXPECT_EQ(messages.GetRawMessage("WRD80001111", StoryMessage), "<Empty Message (Key: WRD80001111)>");
}

TEST_F(Messages, AreDownloadedWhenTheyAreMissingOrDamaged) {
  const std::string key = "common/message/tw/system_message.json";
  // The id A comes twice, so the later text must win, with line breaks for '|'.
  Offer({{key,
          R"({"Messages": [{"I": "WRD80001111", "M": "不要"}, {"I": "A", "M": "x"}, {"I": "A", "M": "一|二|三"}]})"}});
  const int errors = LoggedErrors();
  messages.InitializeDownloadMessage();
  EXPECT_EQ(LoggedErrors(), errors) << "the texts of a language come when the player first chooses it";
  // The built-in text stays until the download has arrived.
  EXPECT_EQ(Text("WRD80001111"), "取消");
  ASSERT_TRUE(server.StepUntil([&] { return Text("A") == "一\n二\n三"; }));
  EXPECT_EQ(Text("WRD80001111"), "不要");

  Files::Write(LocalFileManager::GetFilePath(key), "damaged");
  messages.InitializeDownloadMessage();
  // Now a file is there but can't be read, which is logged, unlike a missing one.
  EXPECT_GT(LoggedErrors(), errors);
  EXPECT_EQ(Text("A"), "一\n二\n三");
  EXPECT_TRUE(server.StepUntil([&] { return server.Asked(key) == 2; }));
}

TEST_F(Messages, HoldOneStoryAtATime) {
  Offer({{"common/story/mainstory/first.json", R"({"Messages": [{"I": "1", "M": "one"}, {"I": "2", "M": "two"}]})"},
         {"common/story/tutorial/second.json", R"({"Messages": [{"I": "2", "M": "zwei"}]})"},
         {"common/story/test/empty.json", R"({"Messages": []})"}});
  const auto line = [&](const char* id) { return messages.GetRawMessage(id, StoryMessage); };

  messages.LoadMessage(Load::MainStoryMessage, "first.json", false);  // comes too late
  messages.LoadMessage(Load::Tutorial, "second.json", false);
  ASSERT_TRUE(server.StepUntil([&] { return line("2") == "zwei"; }));
  EXPECT_TRUE(line("1").starts_with('<'));
  // The first story may still be on its way; even after the queue is empty, its answer must have
  // changed nothing.
  ASSERT_TRUE(server.StepUntil([&] { return !VX::VX_ResourceManager::Instance()->QueueExecutingCount(); }));
  EXPECT_EQ(line("2"), "zwei");
  // Its file was saved although its answer was ignored, so it is read at once. With add, its text
  // for 2 replaces zwei, and 1 is new.
  messages.LoadMessage(Load::MainStoryMessage, "first.json", true);
  EXPECT_EQ(line("1") + line("2"), "onetwo");
  // A file without texts counts as unreadable, so the present story stays even though add is
  // false.
  messages.LoadMessage(Load::Test, "empty.json", false);
  EXPECT_EQ(line("1"), "one");
  const auto second = LoadMessageFile(Load::Tutorial, "second.json");
  ASSERT_TRUE(second);
  EXPECT_EQ(ToText(*second), "2\nzwei\n");
  EXPECT_EQ(line("2"), "two") << "only the file was read";
  messages.LoadMessage(Load::Tutorial, "second.json", false);
  EXPECT_TRUE(line("1").starts_with('<'));
}

TEST_F(Messages, ReplaceVariablesOnce) {
  messages.SetValue("$a", "$b");
  messages.SetValue("$b", "x");
  // $a first becomes $b, and the second replacement then turns every $b into x.
  EXPECT_EQ(messages.ReplaceValue("$a $b $a"), "x x x");
  EXPECT_EQ(messages.ReplaceValue("$a"), "$a");
}
}  // namespace
}  // namespace Live
