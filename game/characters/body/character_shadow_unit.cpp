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

void CharacterShadowUnit::Attach(const CharacterModel& her) {
  her_ = &her;
  body_ = her.body->GetBelow<MeshRenderer>();
  for (const int i : {0, 1}) feet_[i] = her.body->GetBelow(i ? "Right_Foot" : "Left_Foot");
  if (feet_[0]) ankleHeight_ = std::max(0.0f, feet_[0]->Position().y - her.body->Position().y);

  const Ref<GameObject> object = GameObject::Make("Shadow", her.body);
  object->SetActive(false);
  shape_ = object->Add<MeshRenderer>();
  mesh_ = Own(new Mesh);
  for (const Ref<GameObject>& part : {her.head, her.body, her.accessory})
    if (const Ref<MeshRenderer> renderer = part ? part->GetBelow<MeshRenderer>() : nullptr) {
      const Ref<Mesh> far = her.FarMeshOf(renderer), simple = far ? far : renderer->mesh;
      if (simple->positions.empty()) apart_.push_back(renderer);
      else Join(*renderer, *simple);
    }
  mesh_->Changed();
  shape_->mesh = mesh_;
}

void CharacterShadowUnit::Join(const MeshRenderer& part, const Mesh& simple) {
  const auto firstCorner = uint32_t(mesh_->positions.size());
  const auto firstBone = uint8_t(shape_->bones.size());
  const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
  append(mesh_->positions, simple.positions);
  append(mesh_->bindPoses, simple.bindPoses);
  append(shape_->bones, part.bones);
  for (Mesh::Weights weights : simple.weights) {
    for (uint8_t& bone : weights.bones) bone += firstBone;
    mesh_->weights.push_back(weights);
  }
  for (size_t i = 0; i < simple.triangles.size(); ++i)
    if (part.materials[i]->Shader() == Id("figure"))  // not the face, which is painted on her skin
      for (const uint32_t corner : simple.triangles[i]) mesh_->triangles[0].push_back(firstCorner + corner);
}

void CharacterShadowUnit::Draw(Material& material) {
  DrawRenderer(*shape_, material);
  if (!mesh_->positions.empty()) mesh_->FreeCorners();  // the graphics processor has them now
  for (const Ref<MeshRenderer>& part : apart_) DrawRenderer(*part, material);
  const Ref<MeshRenderer> held = her_->accessory2nd ? her_->accessory2nd->GetBelow<MeshRenderer>() : nullptr;
  if (held && held->isVisible && held->castsShadow) DrawRenderer(*held, material);
}
}  // namespace Live
