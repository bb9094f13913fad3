#include "game/stage/render_system.h"

#include "game/stage/effects/psyllium_controller.h"
#include "game/stage/render/render_parameters.h"
#include "game/stage/render/toon_parameter.h"

namespace Live {
REGISTER(RenderSystem)

void RenderSystem::ResetRenderParametar() {
  ToonParameter::Instance()->ResetColorSet();
  RenderColorParameter& light = *RenderColorParameter::Instance();
  light.FadeRate = 1;
  light.StageColorNear = light.StageColorFar = Color(1);
  if (const auto scene = RenderSceneParameter::Instance()) {
    scene->dofFarKind = DofFarKind::Off;
    scene->diffusionFlag = false;
  }
  PsylliumController::SetDispFlag(true);
  for (int position = 1; position <= 5; ++position)
    if (const auto unit = characterManager->GetFormationCharacter(position)) unit->SetAmbientColor(kWhite, 0);
}
}  // namespace Live
