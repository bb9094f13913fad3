#include "game/devtools/memory_profiler.h"

#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <unordered_map>

#include "engine/files.h"
#include "engine/image.h"
#include "engine/program.h"
#include "engine/renderer.h"
#include "engine/world.h"

namespace Live {
uint32_t MemoryProfiler::GetUsePhysicsMemSize() { return uint32_t(Program::UsedMemory() >> 20); }

int64_t MemoryProfiler::UseMemorySize() { return int64_t(mallinfo2().uordblks + mallinfo2().hblkhd); }
MemoryProfiler::StorageInfo MemoryProfiler::GetStorageInfo() {
  std::error_code failed;
  const auto disk = std::filesystem::space(Files::Saved(""), failed);
  if (failed) return {};
  return {float(disk.capacity >> 20), float(disk.available >> 20)};
}

std::vector<MemoryProfiler::MaterialDetails> MemoryProfiler::CheckMaterials() {
  std::unordered_map<const Material*, MaterialDetails> found;
  const auto enter = [&](const Ref<Material>& material, const Component& user) {
    if (!material) return;
    MaterialDetails& details = found[material.Get()];
    if (!details.users++) details.material = material, details.user = user.Object()->name;
  };
  for (const Ref<Image>& image : World::FindAll<Image>()) enter(image->material, *image);
  for (const Ref<Renderer>& renderer : World::FindAll<Renderer>())
    for (const Ref<Material>& material : renderer->materials) enter(material, *renderer);
  std::vector<MaterialDetails> all;
  for (auto& [material, details] : found) all.push_back(std::move(details));
  std::ranges::sort(all, std::greater(), &MaterialDetails::users);
  return all;
}
static std::vector<MemoryProfiler::TextureDetails> TexturesOf(const std::vector<Ref<Image>>& images,
                                                              const std::vector<Ref<Renderer>>& renderers,
                                                              const std::vector<Ref<Texture>>& others = {}) {
  using MemoryProfiler::TextureDetails;
  static const Id names[] = {"_MainTex", "_AlphaTex", "_FaceTex"};
  std::unordered_map<const Texture*, TextureDetails> found;
  const auto enter = [&](const Ref<Texture>& texture, const Component& user) {
    if (!texture) return;
    TextureDetails& details = found[texture.Get()];
    if (!details.users++) details.texture = texture, details.user = user.Object()->name;
  };
  const auto enterAll = [&](const Ref<Material>& material, const Component& user) {
    for (const Id name : names)
      if (material && material->Has(name)) enter(material->GetTexture(name), user);
  };
  for (const Ref<Image>& image : images) {
    enter(image->texture ? image->texture : image->sprite ? image->sprite->texture : nullptr, *image);
    enterAll(image->material, *image);
  }
  for (const Ref<Renderer>& renderer : renderers) {
    for (const Ref<Material>& material : renderer->materials) enterAll(material, *renderer);
    const auto sprite = renderer.As<SpriteRenderer>();
    if (sprite && sprite->sprite) enter(sprite->sprite->texture, *renderer);
  }
  for (const Ref<Texture>& other : others) found[other.Get()].texture = other;
  std::vector<TextureDetails> all;
  for (auto& [texture, details] : found) all.push_back(std::move(details));
  std::ranges::sort(all, std::greater(), [](const TextureDetails& one) { return one.texture->Size(); });
  return all;
}
std::vector<MemoryProfiler::TextureDetails> MemoryProfiler::CheckTexture2d(bool withHidden) {
  const Search which = withHidden ? Search::All : Search::Active;
  return TexturesOf(World::FindAll<Image>(which), World::FindAll<Renderer>(which), Program::LoadedTextures());
}
size_t MemoryProfiler::GetMemorySize(const std::vector<Ref<GameObject>>& objects) {
  std::vector<Ref<Image>> images;
  std::vector<Ref<Renderer>> renderers;
  for (const Ref<GameObject>& object : objects) {
    std::ranges::copy(object->GetAllBelow<Image>(Search::All), std::back_inserter(images));
    std::ranges::copy(object->GetAllBelow<Renderer>(Search::All), std::back_inserter(renderers));
  }
  size_t size = 0;
  for (const TextureDetails& one : TexturesOf(images, renderers)) size += one.texture->Size();
  return size;
}
}  // namespace Live
