// A character who casts a shadow. The code that draws shadows finds all of them here. Disabled, she has none.
#pragma once

#include "engine/ref_list.h"
#include "engine/renderer.h"

namespace Live {
using namespace engine;
class CharacterModel;

class CharacterShadowUnit : public Component {
  FIELDS_OF(CharacterShadowUnit, Component)

 public:
  static RefList<CharacterShadowUnit>& All();

  void Attach(const CharacterModel& her);  // when her parts are there, and stand
  bool IsShown() const { return body_ && body_->isVisible && feet_[0] && feet_[1]; }
  vec3 Foot(bool isRight) const { return feet_[isRight]->Position(); }
  float AnkleHeight() const { return ankleHeight_; }  // of a foot that stands on the floor
  void Draw(Material& material);                      // her simplest shape, with the microphone in her hand

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Join(const MeshRenderer& part, const Mesh& simple);
  Ref<const CharacterModel> her_;
  Ref<MeshRenderer> body_;
  Ref<GameObject> feet_[2];
  float ankleHeight_ = 0;
  // Head, body and hat as one mesh, so that each shadow takes a single draw call. No camera sees it.
  Own<Mesh> mesh_;
  Ref<MeshRenderer> shape_;
  // Those whose corners are only on the graphics processor any more, because somebody else was drawn with them.
  std::vector<Ref<MeshRenderer>> apart_;
};
}  // namespace Live
