#include <gtest/gtest.h>

#include "game/ui/widgets/image.h"
#include "game/ui/widgets/prefab_loader.h"
#include "game/ui/widgets/sdf_text.h"
#include "testing/resource_server.h"

using namespace VX;
using Live::ResourceServer;

namespace {
TEST(AssetWidgetsTest, TakeWhatComesWithTheProgram) {
  const auto object = GameObject::Make("widgets");
  const auto image = object->Add<VX_Image>();
  const auto loader = object->Add<VX_PrefabLoader>();
  std::string told;
  const auto tell = [&](bool isThere) { told += isThere ? "there " : "missing "; };
  Ref<GameObject> loaded;
  image->LoadAsset("pictures/portraits", "portraits", "round_3_1", tell);
  loader->LoadAsset("widgets/button", "button", {}, [&](Ref<GameObject> prefab) { loaded = prefab; });
  ASSERT_TRUE(ResourceServer::StepUntil([&] { return image->sprite && loaded; }));
  EXPECT_EQ(image->sprite, BuiltIn<Sprite>("pictures/portraits/round_3_1"));
  EXPECT_EQ(loader->Resource(), loaded);
  image->LoadAsset("pictures/portraits", "portraits", "nobody", tell);
  ASSERT_TRUE(ResourceServer::StepUntil([&] { return !image->IsImageLoading(); }));
  EXPECT_EQ(told, "there missing ");
  object->Destroy();
  World::Step();
}

TEST(AssetWidgetsTest, TextsTakeFontAndStyleFromAFile) {
  const TestFolder folder;
  ResourceServer server;
  server.Put("font/main",
             Live::Hidden(Live::BundleOf({{"main", R"({"fontAsset": "Bold", "materials": ["a", "b"]})"}})));
  ASSERT_TRUE(server.BringUpToDate());
  struct Case {
    int preset;
    std::string_view style;
  };
  for (const Case& c : {Case{0, ""}, Case{2, "b"}, Case{3, ""}}) {
    const auto object = GameObject::Make("text");
    const auto text = object->Add<VX_SdfText>();
    text->_materialPresetIndex = c.preset;
    bool hasEnded = false;
    text->LoadAsset("font/main", "main", {}, [&] { hasEnded = true; });
    ASSERT_TRUE(ResourceServer::StepUntil([&] { return hasEnded; }));
    EXPECT_EQ(text->font.Text(), "Bold");
    EXPECT_EQ(text->preset.Text(), c.style);
    object->Destroy();
    World::Step();
  }
}
}  // namespace
