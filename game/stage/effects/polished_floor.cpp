/*
 * Gathers the skinned meshes of all dancers when a song begins and gives each a reflection
 * material with its own picture. Draw then draws them again after the opaque things of the camera,
 * from quality 2 on.
 */
#include "game/stage/effects/polished_floor.h"

#include "game/characters/character_manager.h"

namespace Live {
REGISTER(PolishedFloor)

void PolishedFloor::FollowSong(Ref<InGame::StageMoment>) {
  reflections_.clear();
  for (const Ref<CharacterUnit>& unit : World::FindAll<CharacterUnit>())
    for (const Ref<MeshRenderer>& renderer : unit->Object()->GetAllBelow<MeshRenderer>()) {
      // Only meshes with bones are reflected; rigid parts are left out.
      if (renderer->bones.empty()) continue;
      Own<Material> material = Material::Make("reflection");
      material->Set("_MainTex", renderer->materials[0]->GetTexture("_MainTex"));
      material->Set("_Strength", strength_);
      reflections_.push_back({renderer, std::move(material)});
    }
  Object()->Get<Camera>()->OpaqueDrawn.Add(this, &PolishedFloor::Draw);
}

void PolishedFloor::Draw() {
  if (Quality() < 2) return;
  for (const Reflection& reflection : reflections_)
    if (reflection.renderer && reflection.renderer->isVisible)
      DrawRenderer(*reflection.renderer, *reflection.material, -1, 0);
}
}  // namespace Live
