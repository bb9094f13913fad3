#include <SDL2/SDL_image.h>

#include <filesystem>
#include <thread>

#include "engine/core/core.h"
#include "engine/platform/screen.h"
#include "engine/render/textures/coming_pixels.h"
#include "engine/render/textures/texture.h"
#include "testing/picture.h"

using namespace engine;

namespace {
std::span<const std::byte> Bytes(const auto& list) { return std::as_bytes(std::span(list)); }

std::vector<std::byte> MakePng(std::vector<uint8_t> rgba, int width) {
  const int row = width * 4, height = int(rgba.size()) / row;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), width, height, 32, row, SDL_PIXELFORMAT_RGBA32);
  std::vector<std::byte> file(1000 + rgba.size() * 2);
  SDL_RWops* out = SDL_RWFromMem(file.data(), int(file.size()));
  EXPECT_EQ(IMG_SavePNG_RW(surface, out, 0), 0);
  file.resize(size_t(SDL_RWtell(out)));
  SDL_RWclose(out);
  SDL_FreeSurface(surface);
  return file;
}

TEST_F(PictureTest, FilesBecomePicturesMultipliedByAlpha) {
  // red, half transparent green above it, and two transparent pixels
  std::vector<std::byte> file = MakePng({0, 255, 0, 128, 255, 255, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255}, 2);
  const Decoded picture = DecodePicture(file);
  const Own<Texture> texture = Texture::Make(picture.width, picture.height, Pixels::Rgba8, picture.rgba8);
  texture->isSmooth = false;
  DrawFullScreen(texture, nullptr);
  EXPECT_EQ(At(10, 10), kRedPixel);
  EXPECT_EQ(At(10, 50), (Rgba{0, 128, 0, 128}));
  EXPECT_EQ(At(50, 50), (Rgba{0, 0, 0, 0}));

  EXPECT_TRUE(DecodePicture({}).rgba8.empty());
  EXPECT_TRUE(DecodePicture(std::span(file).first(40)).rgba8.empty());
  std::vector<std::byte> cut(file.begin(), file.begin() + 33);  // the decoder would read the rest of this for ever
  for (const char c : std::string_view("\0\0\0\4gAMA", 8)) cut.push_back(std::byte(c));
  EXPECT_TRUE(DecodePicture(cut).rgba8.empty());
  file[16] = std::byte(0x7f);  // the file claims a width of two billion pixels
  EXPECT_TRUE(DecodePicture(file).rgba8.empty());
}

TEST_F(PictureTest, AnUnusedTargetLeavesMemoryUntilSomebodyDrawsIntoIt) {
  const glm::u8vec4 red(255, 0, 0, 255);
  const Own<Texture> picture = Texture::Make(1, 1, Pixels::Rgba8, std::as_bytes(std::span(&red, 1)));
  const Own<Texture> target = Texture::Target(8, 8, Pixels::Rgba8, 16, 4);
  DrawFullScreen(picture, target);
  const TextureOnGpu& its = TextureOnGpu::Of(*target);
  TextureOnGpu::FreeUnused(*target, 0);
  EXPECT_TRUE(its.names[0]) << "it was drawn in this frame";
  TextureOnGpu::FreeUnused(*target, -1);
  EXPECT_FALSE(its.names[0] || its.target->framebuffer || its.target->color);
  DrawFullScreen(picture, target);
  DrawFullScreen(target, nullptr);
  EXPECT_EQ(At(10, 10), kRedPixel);
}

TEST_F(PictureTest, SmallerLevelsAreTheMeanOfTheLarger) {
  std::vector<std::byte> pixels(3 * 2 * 4);
  for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = std::byte(i / 4 * 10);
  AddLevels(pixels, 3, 2);
  ASSERT_EQ(pixels.size(), size_t(7 * 4));
  EXPECT_EQ(pixels[24], std::byte(20));  // the average of 0, 10, 30 and 40
}

TEST(ComingPixels, WaitForRoomUnlessTheyLeaveMore) {
  constexpr size_t mega = 1 << 20;
  const auto read = [](bool) { return ComingPixels::Levels{}; };
  const auto large = std::make_shared<ComingPixels>(15 * mega, read);
  ASSERT_TRUE(large->Begin());
  large->Get();
  EXPECT_FALSE(ComingPixels(4 * mega, read).HaveRoom());
  EXPECT_TRUE(ComingPixels(4 * mega, read, large).HaveRoom()) << "they would wait for each other";
}

TEST_F(PictureTest, HalfOfAFileIsTheSecondLevelOfTheWhole) {
  constexpr int width = 6, height = 140;
  std::vector<uint8_t> rgba(width * height * 4);
  for (size_t i = 0; i < rgba.size(); ++i) rgba[i] = uint8_t(i * i / 7);
  const std::vector<std::byte> file = MakePng(rgba, width);
  Decoded whole = DecodePicture(file);
  const Decoded half = DecodePicture(file, true);
  ASSERT_TRUE(whole.width == width && whole.height == height && half.width == width / 2 && half.height == height / 2);
  AddLevels(whole.rgba8, width, height);
  EXPECT_TRUE(std::ranges::equal(half.rgba8, std::span(whole.rgba8).subspan(rgba.size(), half.rgba8.size())));
}

TEST_F(PictureTest, PicturesShrinkWithoutChangingTheirBrightness) {
  for (const glm::ivec2 to : {glm::ivec2(8, 6), glm::ivec2(7, 5), glm::ivec2(11, 9)}) {
    std::vector<std::byte> pixels(size_t(12 * 9 * 4), std::byte(200));
    EXPECT_EQ(Shrink(pixels, {12, 9}, to), std::vector<std::byte>(size_t(to.x * to.y * 4), std::byte(200)));
    for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = std::byte(i / 4 % 12 < 6 ? 0 : 240);
    const std::vector<std::byte> halves = Shrink(pixels, {12, 9}, to);
    int sum = 0;
    for (const std::byte value : halves) sum += int(value);
    EXPECT_NEAR(sum / int(halves.size()), 120, 1);
    EXPECT_EQ(halves.front(), std::byte(0));
    EXPECT_EQ(halves.back(), std::byte(240));
  }
}

TEST_F(PictureTest, ASmallScreenNeedsNoLargeTextures) {
  std::vector<std::byte> pixels(8 * 8 * 4, std::byte(255));
  AddLevels(pixels, 8, 8);
  const auto make = [&] {
    const auto coming = std::make_shared<ComingPixels>(
        pixels.size(), [&](bool) { return ComingPixels::Levels{.format = Pixels::Rgba8, .decoded = pixels}; });
    return Own(TextureOnGpu::MakeForScreen(8, 8, Pixels::Rgba8, 4, coming, false, 2));
  };
  const Own<Texture> small = make();
  EXPECT_EQ(small->Width(), 8) << "sprites still count in these pixels";
  EXPECT_EQ(small->Size(), size_t(4) * (16 + 4 + 1));
  EXPECT_FALSE(LacksDetail(*small));
  DrawFullScreen(small, nullptr);
  EXPECT_EQ(At(10, 10), (Rgba{255, 255, 255, 255}));

  const vec2 before = Screen::Size();
  Screen::Resize(1920, 1080);
  EXPECT_TRUE(LacksDetail(*small));
  const Own<Texture> whole = make();
  EXPECT_EQ(whole->Size(), pixels.size());
  EXPECT_FALSE(LacksDetail(*whole));
  Screen::Resize(int(before.x), int(before.y));
}

TEST_F(PictureTest, DataIsWrittenInEveryFrame) {
  const uint8_t start[] = {10, 20, 30, 40};
  const Own<Texture> data = Texture::Make(2, 2, Pixels::R8, Bytes(start));
  data->isSmooth = false;
  for (uint8_t frame = 1; frame < 6; ++frame) {
    const uint8_t next[] = {frame, 0, 0, uint8_t(frame * 2)};
    data->Write(Bytes(next));
    DrawFullScreen(data, nullptr);
    Draw();
    DrawFullScreen(data, nullptr);
    EXPECT_EQ(At(10, 10), (Rgba{frame, frame, frame, frame}));
    EXPECT_EQ(At(50, 50).a, frame * 2);
    if (frame == 3) TextureOnGpu::FreeOld(0);
  }
  data->Write(Bytes(std::array{uint8_t(99)}), 1, 0, 1, 1);
  DrawFullScreen(data, nullptr);
  EXPECT_EQ(At(50, 10).r, 99);
  EXPECT_EQ(At(10, 10).r, 5);
  EXPECT_THROW(data->Write(Bytes(start), 1, 1, 2, 2), std::exception);
}

TEST_F(PictureTest, TargetsComeFromAPool) {
  GLuint framebuffer = 0;
  {
    const Own<Texture> first = Texture::Target(40, 20, Pixels::Rgba8, 24, 4);
    SetTarget(first, Camera::DepthAndColor, {0, 1, 0, 1});
    DrawFullScreen(first, nullptr);
    EXPECT_EQ(At(32, 32), kGreenPixel) << "several samples become one when it is read";
    framebuffer = TextureOnGpu::Framebuffer(*first);
  }
  const Own<Texture> other = Texture::Target(40, 20), same = Texture::Target(40, 20, Pixels::Rgba8, 24, 4);
  EXPECT_NE(TextureOnGpu::Framebuffer(*other), framebuffer);
  EXPECT_EQ(TextureOnGpu::Framebuffer(*same), framebuffer);
  for (const Pixels format : {Pixels::Rgb10A2, Pixels::Rgb565, Pixels::R8, Pixels::R16F, Pixels::Rgba16F}) {
    const Own<Texture> target = Texture::Target(8, 8, format, 16);
    SetTarget(target, Camera::DepthAndColor, {1, 0, 0, 1});
    DrawFullScreen(target, nullptr);
    EXPECT_EQ(At(32, 32).r, 255) << NameOf(format);
  }
}

TEST_F(PictureTest, TheScreenIsSavedAsItWasSeen) {
  MakeCamera();
  MakeSquare({1, 0, 0, 1}, {0.5f, 0.5f, 0});  // in the upper right quarter
  const std::string path = testing::TempDir() + "screen.png", uprightPath = testing::TempDir() + "upright.png";
  int saved = 0, failed = 0;
  SaveScreen(path, scene, [&](bool isSaved) { saved += isSaved; });
  SaveScreen(
      uprightPath, scene, [&](bool isSaved) { saved += isSaved; }, true);
  SaveScreen("/nowhere/screen.png", scene, [&](bool isSaved) { failed += !isSaved; });
  for (int i = 0; i < 500 && saved + failed < 3; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(10)))
    Draw();
  EXPECT_TRUE(saved == 2 && failed == 1);
  const auto quarters = [](const std::string& file) {  // the upper ones first, from the left
    SDL_Surface* const surface = IMG_Load(file.c_str());
    std::string red;
    for (const int y : {10, 50})
      for (const int x : {10, 50})
        red += !surface ? '?'
               : static_cast<const uint8_t*>(
                     surface->pixels)[y * surface->pitch + x * surface->format->BytesPerPixel] == 255
                   ? 'r'
                   : '.';
    SDL_FreeSurface(surface);
    std::filesystem::remove(file);
    return red;
  };
  EXPECT_EQ(quarters(path), ".r..");
  EXPECT_EQ(quarters(uprightPath), "...r") << "its top was at the left";
}
}  // namespace
