// The shadows of all characters on the floor. Low ones are soft and spread from their feet. For high ones their figures
// are laid on the floor, as four lamps see them; Auto shows them from picture quality 2 on. A floor that mirrors them
// shows no shadows.
#pragma once

#include "engine/camera.h"
#include "game/characters/body/character_shadow_unit.h"
#include "game/frame_order.h"

namespace Live {
class CharacterShadowManager : public MeshRenderer {
  FIELDS_OF(CharacterShadowManager, MeshRenderer, quality, shadowNumber, angleOffset, footShadowNumber, footAngleOffset,
            width, length, fadeHeight, fadeScale, lightAngle, strength, floorHeight)

 public:
  enum class QualityKind { Auto, Low, High };
  QualityKind quality = QualityKind::Auto;
  static constexpr int frameOrder = 0, lateOrder = FrameOrder::renderParameters;
  int shadowNumber = 4, footShadowNumber = 4;    // how many lamps there seem to be
  float angleOffset = 45, footAngleOffset = 45;  // degrees around the vertical axis, of the first one
  float width = 0.25f, length = 0.5f;            // of the shadow of a foot
  float fadeHeight = 0.5f, fadeScale = 1.5f;     // a foot this high has no shadow; until then it grows
  float lightAngle = 30;                         // of the lamps, from straight above
  float strength = 0.14f;                        // of each shadow
  float floorHeight = 0.012f;

  void Awake() override;
  void LateUpdate() override;

 private:
  // The soft ones of a character. Each has its own renderer, so that only the floor below her is drawn again.
  struct Shadow {
    Own<Mesh> mesh;
    Ref<MeshRenderer> renderer;
    vec4 feet[2];  // x, z, height, 1
  };
  bool HasFigures() const;
  void DrawFigures(Camera& camera);
  Own<Mesh> MakeMesh() const;
  void ShowFeet(Shadow& shadow, const CharacterShadowUnit& unit) const;
  Own<Mesh> none_;  // while it is drawn, DrawFigures is called
  std::vector<Shadow> shadows_;
  Own<Material> figure_;
  bool isMirrored_ = false, isPrepared_ = false;
};
NAMES(CharacterShadowManager::QualityKind, Auto, Low, High)
}  // namespace Live
