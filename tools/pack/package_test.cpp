#include <filesystem>
#include <fstream>
#include <thread>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/machine.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "tools/pack/package.h"

using namespace engine;

namespace {
std::string told;
class Lamp : public Component {
  FIELDS_OF(Lamp, Component, words, text, other)

 public:
  void Awake() override { told += "awake "; }
  void Start() override { told += "start "; }
  std::string words;
  Ref<TextFile> text;
  Ref<Lamp> other;
};
REGISTER(Lamp)

std::string PathOf(const std::string& name) {
  static const TestFolder folder;
  return folder.path + name;
}
BundleUse Open(const std::string& path) {
  BundleUse use = Bundle::Open(path);
  StepUntil([&] { return use.IsOver(); });
  return use;
}

TEST(Bundles, OpenOnceAndEndWithTheirLastUser) {
  pack::Package package;
  package.Add("template", "Table", R"({"name": "table", "components": [
    {"is": "Lamp", "with": {"words": "hello", "text": "@notes", "other": "@floor"}}]})",
              "");
  package.Add("text", "notes", "", "one\ntwo");
  package.Add("template", "floor", R"({"name": "floor", "components": [{"is": "Lamp"}]})", "");
  ASSERT_TRUE(package.Write(PathOf("lamps")));

  BundleUse one = Open(PathOf("lamps")), other = Open(PathOf("lamps"));
  const Ref<Bundle> bundle = one;
  ASSERT_TRUE(bundle);
  EXPECT_TRUE(Ref<Bundle>(other) == bundle);
  const Ref<Lamp> lamp = bundle->Get<Lamp>("TABLE");
  ASSERT_TRUE(lamp && lamp->text && lamp->other);
  EXPECT_EQ(lamp->text->text, "one\ntwo");
  EXPECT_TRUE(lamp->other == bundle->Get<Lamp>("floor"));
  EXPECT_EQ(bundle->GetAll<Lamp>().size(), 2u);
  EXPECT_EQ(bundle->Size(), 7u);

  one = {};
  EXPECT_TRUE(lamp->text);
  other = {};
  EXPECT_TRUE(!bundle && !lamp);
  World::Step();
}

TEST(Bundles, TheLastWishWins) {
  for (const std::string name : {"one", "two"}) {
    pack::Package package;
    package.Add("text", name, "", name);
    ASSERT_TRUE(package.Write(PathOf(name)));
  }
  const BundleUse others = Open(PathOf("one"));  // so that it is there at once
  BundleUse wish;
  std::vector<std::string> answers;
  for (const std::string name : {"one", "two", "one"})
    wish = Bundle::Open(PathOf(name), Scene::Active(),
                        [&](Ref<Bundle> bundle) { answers.push_back(bundle->Get<TextFile>()->text); });
  ASSERT_TRUE(StepUntil([&] { return !answers.empty() && !IsWorkUnderWay(); }));
  EXPECT_EQ(answers, std::vector<std::string>{"one"});
}

TEST(Bundles, OfDamagedFilesGiveWhatIsWholeAndALine) {
  pack::Package package;
  package.Add("text", "notes", "", std::string(100, 'x'));
  package.Add("text", "more", "", std::string(112, 'y'));
  ASSERT_TRUE(package.Write(PathOf("whole")));
  const std::string whole = Files::Read(PathOf("whole")).value();
  static std::string log;
  logSink = [](LogLevel, std::string_view text) { log += std::string(text) + "\n"; };
  for (size_t size = 0; size < whole.size(); size += 13) {
    log.clear();
    ASSERT_TRUE(Files::Write(PathOf("cut"), whole.substr(0, size)));
    const BundleUse use = Open(PathOf("cut"));
    EXPECT_NE(log.find(PathOf("cut")), log.npos) << size;
    const Ref<Bundle> bundle = use;
    EXPECT_FALSE(bundle && bundle->Get<TextFile>("more"));
  }
  for (size_t at = 0; at < whole.size(); at += 7) {  // nonsense never crashes
    std::string broken = whole;
    broken[at] = char(broken[at] ^ 0x15);
    ASSERT_TRUE(Files::Write(PathOf("cut"), broken));
    (void)Open(PathOf("cut"));
  }
  EXPECT_FALSE(Ref<Bundle>(Open(PathOf("missing"))));
  logSink = nullptr;
}

TEST(Scenes, AppearWholeAndTakeTheirBundleWithThem) {
  pack::Package package;
  package.Add("scene", "Room", R"({"objects": [
    {"name": "a", "components": [{"is": "Lamp", "with": {"text": "@notes", "other": "Below"}}],
     "children": [{"name": "Below", "components": [{"is": "Lamp"}]}]},
    {"name": "b", "components": [{"is": "Lamp"}]}]})",
              "");
  package.Add("text", "notes", "", "words");
  ASSERT_TRUE(package.Write(PathOf("room")));
  BundleUse use = Open(PathOf("room"));
  const Ref<Bundle> bundle = use;
  ASSERT_TRUE(bundle);

  const Ref<Scene> scene = Scene::Load("room");
  ASSERT_TRUE(scene);
  use = {};  // the scene keeps it
  EXPECT_FALSE(scene->IsLoaded() || Scene::Find("room") || World::Find("a"));
  told.clear();
  StepUntil([&] { return scene->IsLoaded(); });
  EXPECT_EQ(told, "awake awake awake start start start ");
  const Ref<Lamp> lamp = World::Find("a")->Get<Lamp>();
  EXPECT_TRUE(lamp->text && lamp->other == World::Find("Below")->Get<Lamp>());
  scene->Unload();
  World::Step();
  World::Step();
  EXPECT_FALSE(lamp || bundle || Scene::Find("room"));
  EXPECT_FALSE(Scene::Load("no such scene"));
}

TEST(Bundles, TakeUpChangesWhileTheProgramRuns) {
  setenv("GOSEN_WATCH", "1", 1);
  const auto write = [](std::string_view words, std::string_view scene, std::string_view machine) {
    pack::Package package;
    package.Add("text", "notes", "", words);
    package.Add("machine", "flow", machine, "");
    package.Add("scene", "polished", scene, "");
    ASSERT_TRUE(package.Write(PathOf("polished")));
  };
  write("one", R"({"objects": [{"name": "old", "components": [{"is": "Lamp", "with": {"text": "@notes"}}]}]})", "{}");
  const BundleUse use = Open(PathOf("polished"));
  const Ref<Scene> scene = Scene::Load("polished");
  StepUntil([&] { return scene->IsLoaded(); });
  const Ref<TextFile> text = World::Find("old")->Get<Lamp>()->text;

  constexpr auto changed = R"({"objects": [{"name": "new", "components": [
    {"is": "Lamp", "with": {"text": "@notes"}}, {"is": "Machine", "with": {"file": "@flow"}}]}]})";
  write("another", changed, R"({"states": [{"name": "Rest"}]})");
  StepUntil([] { return bool(World::Find("new")); });
  EXPECT_FALSE(World::Find("old"));
  EXPECT_EQ(text->text, "another");
  EXPECT_TRUE(World::Find("new")->Get<Lamp>()->text == text);
  write("another", changed, R"({"states": [{"name": "Play"}]})");
  StepUntil([] { return World::Find("new")->Get<Machine>()->State() == "Play"; });
  unsetenv("GOSEN_WATCH");
  scene->Unload();
  World::Step();
}
}  // namespace
