// A laser fixture: beams along the forward direction of its bones, and a sheet of light between each two of them.
// Moving the bones sweeps the light. Bones are the children "LaserBone_0", "LaserBone_1"...; missing ones are
// created.
#pragma once

#include "engine/renderer.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class LaserController : public MeshRenderer {
  FIELDS_OF(LaserController, MeshRenderer, beamNumber, beamOnly, beamRadius, beamLength, beamColor, beamColors,
            areaColor, areaLength, areaFadeDensity, fogTexture, fogScaleUv, fogSpeed, flashTime)

 public:
  int beamNumber = 1;
  bool beamOnly = false;
  float beamRadius = 0.01f, beamLength = 50;  // metres
  Color beamColor{1}, areaColor{1};
  std::vector<Color> beamColors;  // tint single beams, from the first one on
  float areaLength = 20, areaFadeDensity = 0.5f;
  Ref<Texture> fogTexture;  // a pattern in the sheet, which drifts
  float fogScaleUv = 3, fogSpeed = 0.02f;
  float flashTime = 0;  // dark and lit for so many seconds in turns; 0: always lit

  void Awake() override;
  void LateUpdate() override;

 private:
  void AddBeam(uint8_t bone);
  void AddArea();
  Ref<InGame::StageMoment> song_;
  Own<Mesh> light_;
  Own<Material> beam_, area_;
};
}  // namespace Live
