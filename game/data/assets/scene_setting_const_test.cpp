/*
 * Serves copies of the real files from a test server, downloads them, and checks the scene
 * settings and the choice of a 3D level by the name of the graphics processor. The singletons are
 * removed before the server and the folder go out of scope.
 */
#include "game/data/assets/scene_setting_const.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "game/data/config/spec_info.h"
#include "testing/resource_server.h"

namespace Live {
namespace {
// The real files, as they are served.
TEST(Const, IsDownloaded) {
  const TestFolder folder;
  ResourceServer server;
  EXPECT_EQ(SpecInfo::GetSpec(), GameConst::DanceModeSpec::None);
  for (const char* key : {"const/scenesettingconst", "common/csv/3dresource/spec.json"})
    server.Put(key,
               *Files::Read(Files::BuiltIn("") + "../served/" + ResourceManagerLogic::GetResourceUrlFileName(key)));
  ASSERT_TRUE(server.BringUpToDate());

  // The settings lie in a static variable that outlives the singletons, so this holds only if
  // nothing in the same process has loaded them before.
  EXPECT_EQ(SceneSettingConstObject::Instance(), nullptr);
  const auto manager = VX::VX_ResourceManager::Instance();
  manager->LoadAsset<TextFile>(SceneSettingConstObject::ResObject(), manager, SceneSettingConstObject::Take);
  ASSERT_TRUE(server.StepUntil([] { return SceneSettingConstObject::Instance(); }));
  EXPECT_EQ(std::ranges::count(SceneSettingConstObject::Instance()->ignoreSceneStack, "TitleScene"), 1);

  std::string path;
  manager->Download("common/csv/3dresource/spec.json", manager, [&](const std::string& its) { path = its; });
  ASSERT_TRUE(server.StepUntil([&] { return !path.empty(); }));
  using enum GameConst::DanceModeSpec;
  // An unknown name gets Low3D, just as the listed "Mali-T830" does. The level alone therefore
  // cannot show whether a name was found, and ExistString is checked as well.
  const std::pair<const char*, GameConst::DanceModeSpec> processors[] = {
      {"llvmpipe (LLVM 19.1.7, 256 bits)", Worst3D},
      {"Adreno (TM) 640", High3D},
      {"Mali-T830", Low3D},
      {"Mesa Intel(R) UHD Graphics 620 (KBL GT2)", Middle3D},
      {"unheard of", Low3D}};
  for (const auto& [graphics, spec] : processors) {
    EXPECT_EQ(SpecInfo::GetSpec({.graphics = graphics}), spec) << graphics;
    // ExistString takes no argument and speaks of the GetSpec call just before it, so the order of
    // these two lines matters.
    EXPECT_STREQ(SpecInfo::ExistString(), graphics == std::string_view("unheard of") ? "無:" : "有:");
  }
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
