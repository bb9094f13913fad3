#include "game/stage/stage_files.h"

#include <gtest/gtest.h>

#include "game/stage/stage_manager.h"
#include "testing/frames.h"
#include "testing/served_files.h"

using namespace Live;

TEST(StageFiles, ComeWithTheProgramOrFromTheServer) {
  const ServedFiles served;
  const struct {
    int number;
    const char* model;
  } cases[] = {{1, "harbour-evening"}, {3, "stage003"}, {99, "harbour-evening"}};  // nobody has a stage 99
  const auto keeper = GameObject::Make("Stage")->Add<StageManager>();
  for (const auto& [number, model] : cases) {
    StageFiles files;
    StageFiles::Load(number, keeper, [&](const StageFiles& loaded) { files = loaded; });
    ASSERT_TRUE(StepUntil([&] { return bool(files.model); })) << number;
    EXPECT_EQ(files.model->name, model);
    EXPECT_TRUE(files.moves) << number;
    EXPECT_TRUE(files.marks.find("SpotLight0") != files.marks.npos) << number;
  }
  keeper->Object()->DestroyNow();
  World::Step();
}

TEST(StageFiles, OfASongComeWithTheProgramOrFromTheServer) {
  const ServedFiles served;
  const auto keeper = GameObject::Make("Stage")->Add<StageManager>();
  for (const char* name : {"harbour-evening", "stage003"}) {
    Ref<GameObject> found;
    LoadStageFile<GameObject>(std::string("stages/") + name, "resource3d/models/default/stage/", keeper,
                              [&](Ref<GameObject> model) { found = model; });
    ASSERT_TRUE(StepUntil([&] { return bool(found); })) << name;
    EXPECT_EQ(found->name, name);
  }
  keeper->Object()->DestroyNow();
  World::Step();
}
