#include "game/stage/concert.h"

#include "engine/animator.h"
#include "engine/camera.h"
#include "game/stage/render/render_util.h"
#include "game/stage/render_system.h"
#include "game/stage/song_dancers.h"
#include "game/stage/stage_manager.h"

namespace Live {
REGISTER(Concert)

void Concert::Awake() { RenderUtil::FitQuality(0); }

Task Concert::LoadCharacters(std::shared_ptr<const Complex> song) {
  const Ref<CharacterManager> manager = RenderSystem::Instance()->GetCharacterManager();
  CleanupCharacters();
  co_await manager->MakeRoom();
  hasCharacters_ = true;
  co_await manager->SetupDanceCharacter(song);
  co_await All(manager->SetupDanceMotion(song->danceId), manager->SetupResultMotion(1), manager->SetupResultMotion(2),
               RenderSystem::Instance()->LoadStageObject(song->danceId));
  co_await Prepare(song);
}
void Concert::CleanupCharacters() {
  if (std::exchange(hasCharacters_, false) && RenderSystem::Exist())
    RenderSystem::Instance()->GetCharacterManager()->CleanupDanceCharacter();
}

void Concert::SetPause(bool isPaused) {
  Object()->GetBelow<SongDancers>()->SetPause(isPaused);
  for (const Ref<Animator>& lasers : Object()->GetAllBelow<Animator>()) lasers->SetEnabled(!isPaused);
  Object()->GetBelow<StageManager>()->SetEnabled(!isPaused);
}

void Concert::Update() {
  StageMoment::Update();
  if (!Director()) return;
  const float fade = Director()->Fade();
  // The square keeps the dancers in sight until just before the change.
  fade_->color = Color(fade > 0 ? vec3(flash_) : vec3(0), fade * fade);
}
}  // namespace Live
