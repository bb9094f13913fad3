#include "engine/render/asset_formats.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include <glm/mat4x4.hpp>

#include "engine/core/core.h"
#include "engine/io/packed_file.h"
#include "engine/log.h"
#include "engine/render/models/mesh.h"
#include "engine/render/shader.h"
#include "engine/render/textures/texture.h"

namespace engine {
template <class About> static About Describe(const PackedEntry& entry) {
  About about;
  if (!FromJson(entry.about, about)) Fail("its description cannot be read");
  return about;
}

// ---- textures and sprites

static bool IsOpaque(std::span<const std::byte> rgba8) {
  for (size_t i = 3; i < rgba8.size(); i += 4)
    if (rgba8[i] != std::byte(255)) return false;
  return true;
}
// Pictures of models and films need half the memory with 16 bits per pixel. The dither hides the coarser steps of a
// gradient. The result takes the place of the old pixels.
static std::vector<std::byte> ToRgb565(std::vector<std::byte> pixels, int width, int height, int levels) {
  constexpr int dither[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
  const std::byte* from = pixels.data();
  std::byte* to = pixels.data();
  for (int level = 0; level < levels; ++level) {
    const int wide = std::max(1, width >> level), high = std::max(1, height >> level);
    for (int y = 0; y < high; ++y)
      for (int x = 0; x < wide; ++x, from += 4, to += 2) {
        const int more = 8 + 15 * dither[y & 3][x & 3];  // of 255, where one half rounds
        const auto part = [&](int i, int most) { return (int(from[i]) * most + more) / 255; };
        const auto pixel = uint16_t(part(0, 31) << 11 | part(1, 63) << 5 | part(2, 31));
        std::memcpy(to, &pixel, 2);
      }
  }
  pixels.resize(pixels.size() / 2);
  return pixels;
}

static bool FitsOnPage(const PackedTexture& about) {
  return PlaceOnPage::Suits(about.width, about.height, Pixels::Rgba8, about.levels);
}
static bool IsForPage(const PackedTexture& about) { return FitsOnPage(about) && about.isSmooth && !about.repeats; }
static ComingPixels::Levels Decode(const PackedTexture& about, std::span<const std::byte> pngOrJpeg, bool isHalf) {
  Decoded picture = DecodePicture(pngOrJpeg, isHalf);
  if (picture.rgba8.empty()) Fail("it is neither a PNG nor a JPEG file");
  const int skipped = picture.height < about.height;
  if (picture.width != about.width >> skipped || picture.height != about.height >> skipped)
    Fail("its size is another than it says");
  AddLevels(picture.rgba8, picture.width, picture.height);
  const bool isSimple = about.format == Pixels::Rgb565 || (picture.hasPalette && !FitsOnPage(about));
  if (!isSimple || TextureOnGpu::ShrinksForScreen(about.scale) || !IsOpaque(picture.rgba8))
    return {.decoded = std::move(picture.rgba8)};
  return {.format = Pixels::Rgb565,
          .decoded = ToRgb565(std::move(picture.rgba8), picture.width, picture.height, about.levels - skipped)};
}

static AssetKind::Make ReadTexture(const PackedEntry& entry, std::span<const std::byte> bytes) {
  auto about = Describe<PackedTexture>(entry);
  std::shared_ptr<ComingPixels> decoded;
  if (about.levels) {
    const bool isPossible = about.width > 0 && about.width <= 8192 && about.height > 0 && about.height <= 8192 &&
                            about.levels > 0 && about.levels <= LevelsOf(about.width, about.height) &&
                            unsigned(about.format) <= unsigned(Pixels::Rgba16F);
    if (!isPossible || bytes.size() != BytesOf(about.width, about.height, about.levels, about.format))
      Fail("its pixels are others than it says");
  } else {
    const glm::ivec2 size = SizeOfPicture(bytes);
    about.width = size.x;
    about.height = size.y;
    about.levels = LevelsOf(size.x, size.y);
    if (about.format != Pixels::Rgb565) about.format = Pixels::Rgba8;  // decoding gives nothing else
    decoded = std::make_shared<ComingPixels>(BytesOf(size.x, size.y, about.levels, Pixels::Rgba8),
                                             [about, bytes](bool isHalf) { return Decode(about, bytes, isHalf); });
    // Half of a large one may be enough, which the main thread knows.
    const bool isLarge = BytesOf(size.x, size.y, 1, Pixels::Rgba8) >= 8 << 20;
    if (!size.x || IsForPage(about) || (!isLarge && decoded->Begin())) about.format = decoded->Get().format;
  }
  return [about, bytes, decoded](const std::shared_ptr<PackedFile>& file) -> Thing* {
    std::shared_ptr<ComingPixels> pixels = decoded;
    if (!pixels) {
      constexpr size_t small = 256 << 10;
      pixels = std::make_shared<ComingPixels>(bytes.size(), [about, bytes, file](bool isHalf) {
        const auto used = bytes.last(isHalf ? BytesOf(about.width / 2, about.height / 2, about.levels - 1, about.format)
                                            : bytes.size());
        MappedFile::Fetch(used);
        return ComingPixels::Levels{.format = about.format, .borrowed = used, .owner = file};
      });
      if (bytes.size() < small) pixels->Get();
    } else if (!pixels->AreThere()) {
      pixels->file = file;
    }
    Texture* made = TextureOnGpu::MakeForScreen(about.width, about.height, about.format, about.levels, pixels,
                                                IsForPage(about), about.scale);
    made->isSmooth = about.isSmooth;
    made->repeats = about.repeats;
    return made;
  };
}
static const AssetKind textures("texture", ReadTexture);

static AssetKind::Make ReadSprite(const PackedEntry& entry, std::span<const std::byte>) {
  return [about = Describe<PackedSprite>(entry)](const auto&) -> Thing* {
    auto* sprite = new Sprite;
    sprite->texture = BuiltIn<Texture>(about.texture);
    sprite->pixels = {{about.pixels.x, about.pixels.y}, {about.pixels.z, about.pixels.w}};
    sprite->pivot = about.pivot;
    sprite->border = about.border;
    sprite->scale = about.scale > 0 ? about.scale : 1;
    return sprite;
  };
}
static const AssetKind sprites("sprite", ReadSprite);

bool Sprite::TakeOver(Asset& fresh) {
  const auto& from = static_cast<Sprite&>(fresh);
  texture = from.texture;
  pixels = from.pixels;
  pivot = from.pivot;
  border = from.border;
  scale = from.scale;
  ++PlaceOnPage::changes;
  return true;
}

// ---- meshes

// Calls `call` with the name of each list that has an element for each vertex.
static void EachList(auto& mesh, auto call) {
  call("positions", mesh.positions);
  call("normals", mesh.normals);
  call("tangents", mesh.tangents);
  call("colors", mesh.colors);
  static constexpr const char* names[] = {"uv0", "uv1", "uv2", "uv3"};
  for (int i = 0; i < 4; ++i) call(names[i], mesh.uv[i]);
  call("weights", mesh.weights);
}

void PackMesh(const MeshLists& mesh, PackedMesh& about, std::string& bytes) {
  const auto add = [&](const auto& list) {
    const auto all = std::as_bytes(std::span(list));
    bytes.append(reinterpret_cast<const char*>(all.data()), all.size());
  };
  about = {.corners = uint32_t(mesh.positions.size()), .bones = uint32_t(mesh.bindPoses.size())};
  about.center = mesh.bounds.center;
  about.size = mesh.bounds.size;
  EachList(mesh, [&](const char* name, const auto& list) {
    if (!list.empty()) about.lists.emplace_back(name);
    add(list);
  });
  add(mesh.bindPoses);
  for (const std::vector<uint32_t>& part : mesh.triangles) {
    about.triangles.push_back(uint32_t(part.size()));
    add(part);
  }
}

static AssetKind::Make ReadMesh(const PackedEntry& entry, std::span<const std::byte> bytes) {
  const auto about = Describe<PackedMesh>(entry);
  MeshLists lists;
  const auto take = [&](auto& list, uint64_t count) {
    const uint64_t size = count * sizeof list[0];
    if (size > bytes.size()) Fail("its lists are cut off");
    list.resize(count);
    if (size) std::memcpy(list.data(), bytes.data(), size);
    bytes = bytes.subspan(size);
  };
  EachList(lists, [&](const char* name, auto& list) {
    if (std::find(about.lists.begin(), about.lists.end(), name) != about.lists.end()) take(list, about.corners);
  });
  take(lists.bindPoses, about.bones);
  lists.triangles.clear();
  for (const uint32_t count : about.triangles) take(lists.triangles.emplace_back(), count);
  lists.bounds = {about.center, about.size};
  for (const vec3& place : lists.positions)
    if (!std::isfinite(place.x + place.y + place.z)) Fail("one of its corners is nowhere");
  return [lists = std::move(lists)](const auto&) mutable -> Thing* {
    auto mesh = std::make_unique<Mesh>();
    static_cast<MeshLists&>(*mesh) = std::move(lists);
    mesh->Changed(false);
    MeshOnGpu::Measured(*mesh).isFromFile = true;
    return mesh.release();
  };
}
static const AssetKind meshes("mesh", ReadMesh);

size_t Mesh::Size() const {
  size_t size = 0;
  EachList(*this, [&](const char*, const auto& list) { size += list.size() * sizeof list[0]; });
  for (const std::vector<uint32_t>& part : triangles) size += part.size() * sizeof part[0];
  return size + (onGpu_ ? onGpu_->size : 0);
}
bool Mesh::TakeOver(Asset& fresh) {
  static_cast<MeshLists&>(*this) = static_cast<Mesh&>(fresh);
  Changed(false);
  return true;
}

// ---- materials and shaders

static AssetKind::Make ReadMaterial(const PackedEntry& entry, std::span<const std::byte>) {
  return [about = Describe<MaterialDocument>(entry)](const auto&) -> Thing* {
    auto* material = new Material;
    material->TakeOver(*Material::Make(about.shader.Text()));
    material->queue = about.queue;
    for (const auto& [name, value] : about.numbers) {
      mat4 all(0);
      std::copy_n(value.begin(), std::min<size_t>(value.size(), 16), &all[0][0]);
      if (value.size() > 4) material->Set(name, all);
      else material->Set(name, all[0]);
    }
    for (const MaterialDocument::TextureValue& texture : about.textures) {
      material->Set(texture.name, BuiltIn<Texture>(texture.texture));
      material->SetTiling(texture.name, texture.scale, texture.offset);
    }
    for (const Id keyword : about.keywords) material->SetKeyword(keyword, true);
    return material;
  };
}
static const AssetKind materials("material", ReadMaterial);

static AssetKind::Make ReadShader(const PackedEntry&, std::span<const std::byte> bytes) {
  return [text = std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size())](const auto&) -> Thing* {
    auto* file = new ShaderFile;
    file->text = text;
    return file;
  };
}
static const AssetKind shaders("shader", ReadShader);
}  // namespace engine
