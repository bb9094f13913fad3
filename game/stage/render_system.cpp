#include "game/stage/render_system.h"

#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/session.h"
#include "game/stage/effects/psyllium_controller.h"
#include "game/stage/render/render_parameters.h"
#include "game/stage/render/toon_parameter.h"
#include "game/stage/stage_manager.h"

namespace Live {
REGISTER(RenderSystem)

void RenderSystem::OnInitialize() { ToonParameter::Instance(); }  // characters need its ramps

Task RenderSystem::SetActive3D(bool flag, std::function<void()> callback) {
  const Ref<IHomeStage> room = IHomeStage::Find()->Get<IHomeStage>();
  if (flag) co_await room->SetupStage();
  else room->CleanupStage();
  if (callback) callback();
}

Task RenderSystem::LoadStageObject(int danceId) {
  return stageManager->DownloadStage(Session<InGameLiveParameter>().StageId, danceId);
}
void RenderSystem::OnActiveStageManager() {
  if (stageManager) stageManager->Object()->SetActive(true);
}
void RenderSystem::OnDeActiveStageManager() {
  if (!stageManager) return;
  stageManager->DestroyStageObject();
  stageManager->Object()->SetActive(false);
}

void RenderSystem::SetAvatarManager(bool flag) {
  ResetRenderParameter();
  characterManager->Object()->SetActive(flag);
}

void RenderSystem::ResetRenderParameter() {
  ToonParameter::Instance()->ResetColorSet();
  RenderColorParameter& light = *RenderColorParameter::Instance();
  light.FadeRate = 1;
  light.StageColorNear = light.StageColorFar = Color(1);
  if (const auto scene = RenderSceneParameter::Instance()) scene->Reset();
  PsylliumController::SetDispFlag(true);
  for (int position = 1; position <= 5; ++position)
    if (const auto unit = characterManager->GetFormationCharacter(position)) unit->SetAmbientColor(kWhite, 0);
}
}  // namespace Live
