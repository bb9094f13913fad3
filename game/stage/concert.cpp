#include "game/stage/concert.h"

#include <cstdlib>

#include "engine/camera.h"
#include "engine/program.h"
#include "game/characters/dancer.h"
#include "game/stage/stage_show.h"

namespace Live {
REGISTER(Concert)

void Concert::Awake() {
  if (const auto level = Program::Option("quality")) SetQuality(std::atoi(level->c_str()));
  else if (DrawsInSoftware() && !Program::Option("headless"))
    SetQuality(0);  // a headless run may take longer for a picture
}

void Concert::SetPause(bool isPaused) {
  for (const Ref<Dancer>& dancer : Object()->GetAllBelow<Dancer>()) dancer->SetEnabled(!isPaused);
  for (const Ref<Particles>& particles : Object()->GetAllBelow<Particles>()) particles->SetEnabled(!isPaused);
  for (const Ref<Pavorine::TimelineData>& timeline : Object()->GetAllBelow<Pavorine::TimelineData>())
    timeline->SetEnabled(!isPaused);
  Object()->GetBelow<StageShow>()->SetEnabled(!isPaused);
}

void Concert::Update() {
  StageMoment::Update();
  if (!Director()) return;
  const float fade = Director()->Fade();
  fade_->color = fade > 0 ? Color(vec3(flash_), fade) : Color(0, 0, 0, -fade);
}
}  // namespace Live
