#include <algorithm>
#include <bit>
#include <unordered_set>

#include "engine/core/core.h"
#include "engine/render/painter.h"
#include "engine/render/textures/texture.h"

namespace engine {
// Identifies everything that makes a driver compile a shader: the program, the blend state, and the formats of all
// textures.
static uint64_t HashOfPipeline(MaterialOnGpu& material, const Geometry& geometry, const Texture* target) {
  std::string text;
  const auto add = [&](const auto& value) { text.append(reinterpret_cast<const char*>(&value), sizeof value); };
  const auto addTexture = [&](const Texture* texture) {
    if (!texture) return add('-');
    const TextureOnGpu& its = TextureOnGpu::Of(*texture);
    add(its.format);
    add(texture->isSmooth);
    add(texture->repeats);
    add(its.levels > 1);
    add(std::has_single_bit(unsigned(its.width)));
    add(std::has_single_bit(unsigned(its.height)));
    if (its.target) add(its.target->samples), add(its.target->depthBits);
  };
  addTexture(target);
  addTexture(geometry.picture);
  for (const Ref<Texture>& texture : material.textures) addTexture(texture.Get());
  for (size_t pass = 0; pass < material.states.size(); ++pass) {
    add(material.Get(pass, geometry.bones != Geometry::kNoBones).name);
    add(material.states[pass]);
  }
  return HashOf(text);
}

bool Painter::DrawAhead(Renderer& renderer, const Texture* target) {
  static std::unordered_set<uint64_t> known;
  bool isNew = false;
  for (size_t part = 0; part < renderer.CountParts(); ++part) {
    const Material* material = renderer.MaterialAt(part);
    if (!material) continue;
    Geometry geometry = renderer.Build(part);
    if (geometry.begin == geometry.end)
      geometry = Drawing::StreamQuad({}, {}, {}, 0);  // the renderer has no geometry yet
    if (!known.insert(HashOfPipeline(MaterialOnGpu::Of(*material), geometry, target)).second) continue;
    isNew = true;
    const Texture* const before = Drawing::Target();
    Drawing::SetTarget(target);
    {
      const Raised hidden(Drawing::isHidden);
      Drawing::Draw(geometry, *material, -1);
    }
    Drawing::SetTarget(before);
  }
  return isNew;
}

bool Painter::IsUploading(const Renderer& renderer) {
  const auto isComing = [](const Ref<Texture>& texture) { return texture && TextureOnGpu::Of(*texture).IsComing(); };
  for (size_t part = 0; part < renderer.CountParts(); ++part)
    if (const Material* material = renderer.MaterialAt(part);
        material && std::ranges::any_of(MaterialOnGpu::Of(*material).textures, isComing))
      return true;
  return false;
}

Task DrawAhead(Ref<GameObject> below, Ref<Texture> target) {
  if (!GlIsThere() || !below) co_return;
  Drawing::Begin();  // forgets the bones of earlier calls, also where nobody sees a frame
  const std::vector<Ref<Renderer>> all = below->GetAllBelow<Renderer>(Search::All);
  constexpr double share = 0.01;  // seconds of each frame; most shaders need less
  double since = SteadyTime();
  bool isNew = false;
  for (const Ref<Renderer>& renderer : all) {
    co_await Until([renderer] { return !renderer || !Painter::IsUploading(*renderer); });
    if (renderer && Painter::DrawAhead(*renderer, target.Get())) isNew = true;
    if (!isNew || SteadyTime() < since + share) continue;
    co_await NextFrame();
    since = SteadyTime();
    isNew = false;
  }
  if (isNew) co_await NextFrame();
}
}  // namespace engine
