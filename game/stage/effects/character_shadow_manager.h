// The shadows of all characters on the floor. Low ones are soft and spread from their feet: one mesh for everybody. For
// high ones their figures are laid on the floor, as four lamps see them; Auto shows them from picture quality 2 on. A
// floor that mirrors them shows no shadows.
#pragma once

#include "engine/camera.h"
#include "game/characters/body/character_shadow_unit.h"
#include "game/frame_order.h"

namespace Live {
class CharacterShadowManager : public MeshRenderer {
  FIELDS_OF(CharacterShadowManager, MeshRenderer, quality, shadowNumber, footShadowNumber, width, length, fadeHeight,
            fadeScale, lightAngle, strength, floorHeight)

 public:
  enum class QualityKind { Auto, Low, High };
  QualityKind quality = QualityKind::Auto;
  static constexpr int frameOrder = 0, lateOrder = FrameOrder::renderParameters;
  int shadowNumber = 4, footShadowNumber = 4;  // how many lamps there seem to be
  float width = 0.25f, length = 0.5f;          // of the shadow of a foot
  float fadeHeight = 0.5f, fadeScale = 1.5f;   // a foot this high has no shadow; until then it grows
  float lightAngle = 30;                       // of the lamps, from straight above
  float strength = 0.14f;                      // of each shadow
  float floorHeight = 0.012f;

  void Awake() override;
  void LateUpdate() override;

 private:
  bool HasFigures() const;
  void DrawFigures(Camera& camera);
  Own<Mesh> feet_;
  Own<Texture> info_;
  std::vector<uint64_t> pixels_;
  std::vector<vec4> feetShown_;  // x, z, height, 1
  Own<Material> figure_;
  bool isMirrored_ = false, isPrepared_ = false;
};
NAMES(CharacterShadowManager::QualityKind, Auto, Low, High)
}  // namespace Live
