#include "game/characters/body/character_shadow_unit.h"

#include <algorithm>

#include "engine/camera.h"
#include "game/characters/character_model.h"

namespace Live {
REGISTER(CharacterShadowUnit)

RefList<CharacterShadowUnit>& CharacterShadowUnit::All() {
  static RefList<CharacterShadowUnit> all;
  return all;
}
void CharacterShadowUnit::OnEnable() { All().Add(this); }
void CharacterShadowUnit::OnDisable() { All().Remove(this); }

// The body still has the pose in which it was made, standing.
void CharacterShadowUnit::Attach(const GameObject& body) {
  body_ = body.GetBelow<MeshRenderer>();
  for (const int i : {0, 1}) feet_[i] = body.GetBelow(i ? "Right_Foot" : "Left_Foot");
  if (feet_[0]) ankleHeight_ = std::max(0.0f, feet_[0]->Position().y - body.Position().y);
}

const std::vector<CharacterShadowUnit::Part>& CharacterShadowUnit::Parts() {
  if (!parts_.empty()) return parts_;
  const Ref<CharacterModel> her = Object()->Get<CharacterModel>();
  for (const Ref<MeshRenderer>& renderer : Object()->GetAllBelow<MeshRenderer>(Search::All))
    for (size_t i = 0; i < renderer->materials.size(); ++i)
      if (renderer->materials[i] && renderer->materials[i]->Shader() == Id("figure") && renderer->castsShadow)
        parts_.push_back({renderer, int(i), her ? her->FarMeshOf(renderer) : nullptr});
  return parts_;
}
void CharacterShadowUnit::Draw(Material& material) {
  for (const auto& [renderer, part, simple] : Parts()) {
    if (!renderer || !renderer->isVisible) continue;
    const Ref<Mesh> shown = renderer->mesh;
    if (simple) renderer->mesh = simple;
    DrawRenderer(*renderer, material, 0, part);
    renderer->mesh = shown;
  }
}
}  // namespace Live
