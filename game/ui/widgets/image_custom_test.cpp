#include "game/ui/widgets/image_custom.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "engine/canvas/canvases.h"
#include "engine/canvas/sheet.h"
#include "engine/machine.h"
#include "engine/platform/screen.h"
#include "testing/documents.h"
#include "testing/frames.h"
#include "testing/resource_server.h"

using namespace VX;

namespace {
class ImageCustomTest : public testing::Test {
 protected:
  ImageCustomTest() {
    Screen::Open({});
    canvas = GameObject::Make("canvas");
    canvas->Add<Canvas>();
  }
  ~ImageCustomTest() override {
    canvas->Destroy();
    World::Step();
    World::Step();
    EXPECT_EQ(VX_ResourceManager::Instance()->QueueCount(), 0) << "what nobody shows is let go";
  }
  Ref<VX_ImageCustom> Make(std::string name = "image") {
    const auto object = GameObject::Make(std::move(name), canvas);
    object->size = {100, 100};
    return object->Add<VX_ImageCustom>();
  }
  static std::string Person(int number) { return Format("pictures/portraits/round_{0}_1", 1 + number % 5); }
  static void Load(const Ref<VX_ImageCustom>& image, const std::string& key, VX_ImageCustom::EndAction end = nullptr) {
    image->LoadAsset(key, key.substr(key.rfind('/') + 1), {}, std::move(end));
  }
  static void Settle(const Ref<VX_ImageCustom>& image) {
    ASSERT_TRUE(StepUntil([&] { return !image->IsImageLoading(); })) << "the picture never came";
  }
  Ref<GameObject> canvas;
};

TEST_F(ImageCustomTest, AScrolledListEndsWithTheRightPictures) {
  const TestFolder folder;
  Live::ResourceServer server;
  const auto key = [](int number) { return Format("card/{0}", number % 10); };
  for (int i = 0; i < 10; ++i) server.Put(key(i), Live::Hidden(Live::TwoPixels()));
  ASSERT_TRUE(server.BringUpToDate());

  const auto gone = Make();
  gone->LoadRawTextureAsset(key(0), [](bool) { ADD_FAILURE() << "called back into what is gone"; });
  gone->Object()->Destroy();
  std::vector<Ref<VX_ImageCustom>> images;
  for (int i = 0; i < 40; ++i) images.push_back(Make());
  int answers = 0;
  for (int round = 0; round < 12; ++round) {
    for (int i = 0; i < 40; ++i) images[size_t(i)]->LoadRawTextureAsset(key(i * 3 + round), [&](bool) { ++answers; });
    for (int i = 0; i < round % 4; ++i) World::Step(Now.real + Now.delta, false);
  }
  const auto isLoading = [](const Ref<VX_ImageCustom>& image) { return image->IsImageLoading(); };
  ASSERT_TRUE(server.StepUntil([&] { return std::none_of(images.begin(), images.end(), isLoading); }));
  World::Step();
  const Ref<VX_ResourceManager> manager = VX_ResourceManager::Instance();
  EXPECT_EQ(manager->QueueCount(), 40) << "no more is held than is shown";
  EXPECT_EQ(answers, 40 * 12) << "everyone is answered once";
  for (int i = 0; i < 40; ++i)
    manager->LoadRawTextureSpriteContainer(VX_ResObject(key(i * 3 + 11)), canvas, [&](auto right) {
      EXPECT_TRUE(right && images[size_t(i)]->sprite == right->GetSprite("")) << i;
      --answers;
    });
  EXPECT_EQ(answers, 40 * 11) << "they are in memory";
}

TEST_F(ImageCustomTest, ThePlaceOfAPictureIsNeverEmpty) {
  const auto image = Make();
  const auto look = [&] {
    Shape shape;
    image->Build(shape);
    std::string seen;
    for (const Shape::Run& run : shape.runs) seen += run.texture ? "picture " : "lines ";
    if (!shape.corners.empty() && shape.corners[0].field.x < 0) seen += "with a rest";
    return seen;
  };
  const auto draw = [](int frames) {
    for (int i = 0; i < frames; ++i) World::Step(Now.real + Now.delta, true);
  };
  Load(image, "pictures/missing");
  EXPECT_EQ(look(), "lines ");
  Settle(image);
  EXPECT_EQ(look(), "lines with a rest");
  image->LoadAsset();
  EXPECT_EQ(look(), "lines ") << "it is asked for again";
  Load(image, Person(0));
  EXPECT_EQ(look(), "lines ");
  Settle(image);
  draw(2);
  EXPECT_EQ(look(), "lines picture ") << "it fades in";
  draw(10);
  EXPECT_EQ(look(), "picture ");
  draw(1);
  EXPECT_FALSE(Canvases::SheetOf(*canvas->Get<Canvas>())->hasChanged) << "nothing is done in a frame without news";

  bool isThere = false;
  Load(image, Person(0), [&](bool is) { isThere = is; });
  EXPECT_TRUE(isThere && image->sprite) << "a row that shows the same again does not flicker";
  image->MyLoadingEffectEnable = false;
  Load(image, Person(1));
  EXPECT_EQ(look(), "picture ") << "the old one stays until then";
  Settle(image);
  EXPECT_EQ(image->sprite, BuiltIn<Sprite>(Person(1)));
  const auto other = Make();
  other->SetSpriteCustom(image->SpriteCustom());
  EXPECT_EQ(other->sprite, image->sprite);
  other->SetSpriteCustom({});
  EXPECT_FALSE(other->sprite);
}

TEST_F(ImageCustomTest, MachinesWaitForPictures) {
  const auto machine =
      ObjectFrom(R"({"name": "Screen", "components": [{"is": "VX_ImageCustom"}, {"is": "Machine", "with": {"document": {
    "states": [
      {"name": "good", "finished": "bad", "actions": [{"is": "VX_ImageCustomLoader", "with":
        {"AssetKey": "pictures/small/sd_l_00000002_01", "AssetName": "a", "isLoadWait": true}}]},
      {"name": "bad", "on": [{"event": "failed", "to": "end"}], "actions": [{"is": "VX_ImageCustomRawLoader", "with":
        {"AssetKey": "pictures/missing", "failedEvent": "failed", "isLoadWait": true}}]},
      {"name": "end"}]}}}]})",
                 canvas)
          ->Get<Machine>();
  World::Step();
  EXPECT_EQ(machine->State().Text(), "good");
  const auto image = machine->Object()->Get<VX_ImageCustom>();
  Settle(image);
  EXPECT_EQ(machine->State().Text(), "end");
}
}  // namespace
