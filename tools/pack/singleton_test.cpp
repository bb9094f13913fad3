#include <gtest/gtest.h>

#include "game/framework/singleton.h"
#include "testing/folder.h"
#include "tools/pack/package.h"

namespace VX {
namespace {
class LampManager : public SingletonBehaviour<LampManager> {
  FIELDS_OF(LampManager, SingletonBehaviour<LampManager>, words)

 public:
  std::string PrefabPath() const override { return "lamps"; }
  std::string words = "bare";
};
REGISTER(LampManager)
class LostManager : public SingletonBehaviour<LostManager> {
 public:
  std::string PrefabPath() const override { return "nowhere"; }
};

TEST(SingletonBehaviours, ComeOutOfTheirTemplates) {
  const TestFolder folder;
  setenv("GOSEN_CONTENT", folder.path.c_str(), 1);
  pack::Package package;
  package.Add("template", "lamps",
              R"({"name": "Lamps", "components": [{"is": "LampManager", "with": {"words": "hello"}}]})", "");
  ASSERT_TRUE(package.Write(folder.path + "lamps.bundle"));

  for (int i = 0; i < 2; ++i) {
    const Ref<LampManager> lamps = LampManager::Instance();
    ASSERT_TRUE(lamps);
    EXPECT_EQ(lamps->Object()->name + " " + lamps->words, "Lamps(Clone) hello");
    EXPECT_EQ(World::FindAll<LampManager>().size(), 1u);
    LampManager::RemoveInstance();
  }
  EXPECT_FALSE(LostManager::Instance());
  EXPECT_TRUE(LostManager::Instance());  // the next one goes without
  LostManager::RemoveInstance();
  World::Step();
}
}  // namespace
}  // namespace VX
