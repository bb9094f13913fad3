// A character who casts a shadow. The code that draws shadows finds all of them here. Disabled, she has none.
#pragma once

#include "engine/pool.h"
#include "engine/renderer.h"

namespace Live {
using namespace engine;

class CharacterShadowUnit : public Component {
  FIELDS_OF(CharacterShadowUnit, Component)

 public:
  static RefList<CharacterShadowUnit>& All();

  void Attach(const GameObject& body);
  bool IsShown() const { return body_ && body_->isVisible && feet_[0] && feet_[1]; }
  vec3 Foot(bool isRight) const { return feet_[isRight]->Position(); }
  float AnkleHeight() const { return ankleHeight_; }  // of a foot that stands on the floor
  void Draw(Material& material);  // skin, hair and clothes, without the painted face; her simpler models will do

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Part {
    Ref<MeshRenderer> renderer;
    int part = 0;  // of its mesh
    Ref<Mesh> simple;
  };
  const std::vector<Part>& Parts();
  Ref<MeshRenderer> body_;
  Ref<GameObject> feet_[2];
  float ankleHeight_ = 0;
  std::vector<Part> parts_;
};
}  // namespace Live
