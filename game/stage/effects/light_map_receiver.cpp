#include "game/stage/effects/light_map_receiver.h"

#include "engine/cached_places.h"
#include "engine/camera.h"

namespace Live {
REGISTER(LightMapReceiver)

void LightMapReceiver::Begin(const InGame::Performance&) {
  dancers_.clear();
  for (const Ref<CharacterUnit>& unit : World::FindAll<CharacterUnit>()) {
    Receiver dancer{.hips = unit->Bone("Hips")};
    if (!dancer.hips) continue;
    for (const Ref<MeshRenderer>& renderer : unit->Object()->GetAllBelow<MeshRenderer>(Search::All))
      for (size_t i = 0; i < renderer->materials.size(); ++i)
        if (renderer->materials[i] && renderer->materials[i]->Has("_LampColor"))
          dancer.materials.emplace_back(&renderer->OwnMaterial(int(i)));
    dancers_.push_back(std::move(dancer));
  }
}

void LightMapReceiver::LateUpdate() {
  if (Quality() < 1) return;
  const CachedPlaces cached;
  for (const Receiver& dancer : dancers_) {
    if (!dancer.hips) continue;
    const Ref<LightMapVolume> lamp = LightMapVolume::Lighting(dancer.hips->Position());
    const vec4 color = lamp ? vec4(vec3(lamp->modelColor) * lamp->volumeAlpha, 0) : vec4(0);
    for (const Ref<Material>& material : dancer.materials) {
      if (!material) continue;
      material->Set("_LampColor", color);
      if (!lamp) continue;
      material->Set("_LampPlace", vec4(lamp->Object()->Position(), 1));
      material->Set("_LampWay", vec4(lamp->Direction(), lamp->Spread() * lamp->circleRate));
    }
  }
}
}  // namespace Live
