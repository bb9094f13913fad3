#include "engine/render/asset_formats.h"

#include <SDL2/SDL_image.h>

#include <cstdlib>
#include <thread>

#include "engine/files.h"
#include "engine/io/packed_format.h"
#include "engine/render/textures/texture.h"
#include "testing/picture.h"

using namespace engine;

namespace {
class PackedPictures : public PictureTest {
 protected:
  PackedPictures() { setenv("GOSEN_CONTENT", folder.c_str(), 1); }
  ~PackedPictures() override { Files::Remove(folder); }

  void Add(std::string_view kind, std::string_view name, const auto& about, std::string_view data) {
    bytes_.resize((bytes_.size() + 15) / 16 * 16);
    directory_.entries.push_back(
        {std::string(kind), std::string(name), "", Json(ToJson(about)), bytes_.size(), data.size()});
    bytes_ += data;
  }
  void Write(const std::string& name) {
    const std::string directory = ToJson(directory_);
    const auto size = uint32_t(directory.size());
    std::string file(kPackedSign);
    file.append(reinterpret_cast<const char*>(&size), 4);
    ASSERT_TRUE(Files::Write(folder + "/" + name + ".bundle", file + directory + bytes_));
    directory_ = {};
    bytes_.clear();
  }
  const std::string folder = testing::TempDir() + "pictures" + std::to_string(getpid());

 private:
  PackedDirectory directory_;
  std::string bytes_;
};

TEST_F(PackedPictures, GoWithTheScenesThatShowThem) {
  Add("texture", "cover", PackedTexture{.width = 1, .height = 1, .levels = 1, .isSmooth = false},
      std::string_view("\xff\xff\xff\xff", 4));
  Write("covers");
  const Ref<Scene> album = Scene::Make("album"), player = Scene::Active();
  const Ref<Texture> cover = BuiltIn<Texture>("covers/cover");
  ASSERT_TRUE(cover);
  const auto pass = [](double seconds) {
    for (const double end = Now.real + seconds; Now.real < end;) World::Step(Now.real + Now.delta, false);
  };
  album->Unload();
  pass(60);
  EXPECT_TRUE(cover);
  player->Unload();
  pass(3);
  EXPECT_TRUE(cover) << "the next scene may show it too";
  pass(4);
  EXPECT_FALSE(cover);
  scene = Scene::Make("next");
  const Ref<Texture> anew = BuiltIn<Texture>("covers/cover");
  scene->Unload();
  pass(3);
  EXPECT_TRUE(anew);
  FreeUnused().Step();
  EXPECT_FALSE(anew) << "its memory is needed now";
  scene = Scene::Make("last");
}

TEST_F(PackedPictures, TakeOtherThingsWithThemWhenCodeAllowsIt) {
  for (const char* name : {"page", "rules"}) {
    Add("text", name, PackedTexture(), "1");
    Write(name);
  }
  const Ref<TextFile> page = BuiltIn<TextFile>("page/page"), rules = BuiltIn<TextFile>("rules/rules");
  UnloadWithScenes("page");
  Scene::Active()->Unload();
  World::Step();
  FreeUnused().Step();
  EXPECT_FALSE(page);
  EXPECT_TRUE(rules);
  scene = Scene::Make("next");
}

TEST_F(PackedPictures, AreDrawnAsTheyWereMade) {
  MakeSquare(kWhite)->Object()->Destroy();
  square->colors.assign(4, {0, 1, 0, 1});
  PackedMesh about;
  std::string bytes;
  PackMesh(*square, about, bytes);
  Add("mesh", "panel", about, bytes);
  Add("texture", "halves", PackedTexture{.width = 2, .height = 1, .levels = 1, .isSmooth = false},
      std::string_view("\xff\xff\xff\xff\0\0\0\xff", 8));
  MaterialDocument look;
  look.shader = Id(std::string_view("Test/Plain"));
  look.numbers = {{Id(std::string_view("_Color")), {0.2f, 1, 0.2f, 1}}};
  look.textures = {{Id(std::string_view("_MainTex")), "@halves", vec2(1), vec2(0.5f, 0)}};
  Add("material", "look", look, "");
  Add("mesh", "broken", about, std::string_view(bytes).substr(0, bytes.size() - 1));
  Write("things");
  Add("shader", "plain", MaterialDocument(), R"(
property _MainTex white
property _Color 1 1 1 1
pass
shared
varying vec2 uv;
varying vec4 color;
vertex
void main() {
  uv = _uv * _MainTex_ST.xy + _MainTex_ST.zw;
  color = _color + vec4(1, 0, 0, 0);
  gl_Position = PointToScreen(_position);
}
fragment
void main() { _out = texture(_MainTex, uv) * _Color * color; }
)");
  Write("shaders/test/plain");

  MakeCamera();
  const auto shown = MakeSquare(kWhite);
  shown->mesh = BuiltIn<Mesh>("things/panel");
  shown->materials = {BuiltIn<Material>("things/look")};
  Draw();
  EXPECT_EQ(At(24, 32), kBlackPixel) << "the texture is moved by half";
  EXPECT_EQ(At(40, 32), kBlackPixel) << "and ends there";
  shown->materials[0]->SetTiling("_MainTex", vec2(1), vec2(0));
  Draw();
  EXPECT_EQ(At(24, 32), (Rgba{51, 255, 0, 255}));
  EXPECT_EQ(At(40, 32), kBlackPixel);

  // A changed file updates the texture that is in use.
  const uint32_t blue = 0xffff0000;
  const Own<Texture> changed = Texture::Make(1, 1, Pixels::Rgba8, std::as_bytes(std::span(&blue, 1)));
  const Ref<Texture> texture = shown->materials[0]->GetTexture("_MainTex");
  EXPECT_TRUE(texture->TakeOver(*changed));
  shown->materials[0]->Set("_Color", kWhite);
  square->colors.clear();
  EXPECT_TRUE(shown->mesh->TakeOver(*square));
  Draw();
  EXPECT_EQ(At(40, 32), kBluePixel);
}

TEST_F(PackedPictures, AreLeftOutWhenTheirPixelsAreOthersThanTheySay) {
  const PackedTexture wrong[] = {{.width = 2, .height = 1, .levels = 1},
                                 {.width = 1, .height = 1, .levels = 99},
                                 {.width = 1, .height = 1, .levels = -1},
                                 {.width = 1 << 30, .height = 4, .levels = 1},
                                 {.width = 1, .height = 1, .levels = 1, .format = Pixels(99)}};
  for (size_t i = 0; i < std::size(wrong); ++i)
    Add("texture", std::to_string(i), wrong[i], std::string_view("\xff\xff\xff\xff", 4));
  Write("wrong");
  EXPECT_TRUE(BuiltInBundle("wrong").GetAll<Texture>().empty());
}

// Most of these wait for their turn to be decoded.
TEST_F(PackedPictures, ComeOneAfterAnotherWhenThereAreManyLargeOnes) {
  constexpr int count = 6, side = 1200;
  SDL_Surface* const red = SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_RGBA32);
  SDL_FillRect(red, nullptr, SDL_MapRGBA(red->format, 255, 0, 0, 255));
  std::string png(1 << 20, '\0');
  SDL_RWops* const out = SDL_RWFromMem(png.data(), int(png.size()));
  ASSERT_EQ(IMG_SavePNG_RW(red, out, 0), 0);
  png.resize(size_t(SDL_RWtell(out)));
  SDL_RWclose(out);
  SDL_FreeSurface(red);
  for (int i = 0; i < count; ++i) Add("texture", std::to_string(i), PackedTexture(), png);
  std::fill_n(png.begin() + png.find("IDAT") + 4, 1000, '\x55');
  Add("texture", "damaged", PackedTexture{.format = Pixels(99)}, png);
  Write("album");
  Add("text", "words", PackedTexture(), "words");
  Write("words");

  std::vector<Ref<Texture>> pages;
  for (int i = 0; i < count; ++i) pages.push_back(BuiltIn<Texture>("album/" + std::to_string(i)));
  const Ref<Texture> damaged = BuiltIn<Texture>("album/damaged");
  const BundleUse album = Bundle::Open(PathOfBuiltIn("album")), words = Bundle::Open(PathOfBuiltIn("words"));
  while (!words.IsOver()) World::Step();
  EXPECT_FALSE(album.IsOver()) << "nobody waits for the pictures of others";
  while (!album.IsOver()) World::Step();
  for (const Ref<Texture>& page : pages) {
    DrawFullScreen(page, nullptr);
    EXPECT_EQ(At(10, 10), kRedPixel);
  }
  ASSERT_TRUE(damaged);
  DrawFullScreen(damaged, nullptr);
  EXPECT_EQ(At(10, 10), (Rgba{0, 0, 0, 0}));
}
}  // namespace
