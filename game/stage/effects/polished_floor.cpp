#include "game/stage/effects/polished_floor.h"

#include "engine/world.h"
#include "game/characters/dancer.h"

namespace Live {
REGISTER(PolishedFloor)

void PolishedFloor::Start() {
  for (const Ref<Dancer>& dancer : World::FindAll<Dancer>())
    for (const Ref<MeshRenderer>& renderer : dancer->Object()->GetAllBelow<MeshRenderer>()) {
      if (renderer->bones.empty()) continue;
      Own<Material> material = Material::Make("reflection");
      material->Set("_MainTex", renderer->materials[0]->GetTexture("_MainTex"));
      material->Set("_Strength", strength_);
      all_.push_back({renderer, std::move(material)});
    }
  Object()->Get<Camera>()->OpaqueDrawn.Add(this, &PolishedFloor::Draw);
}

void PolishedFloor::Draw() {
  if (Quality() < 2) return;
  for (const Mirrored& one : all_)
    if (one.renderer) DrawRenderer(*one.renderer, *one.material, -1, 0);
}
}  // namespace Live
