// The root of the stage, above the dancers, the camera and the scenery. It shows the song of a score engine:
//
//   concert->Follow(core->scoreEngine, [] { return Now.music; });
#pragma once

#include "engine/frame.h"
#include "engine/image.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class Concert : public InGame::StageMoment {
  FIELDS_OF(Concert, InGame::StageMoment, fade_, flash_)

 public:
  void Awake() override;
  void Update() override;
  void SetPause(bool isPaused);  // also freezes hair and confetti

 private:
  Color flash_ = kWhite;  // fills the picture between a dance and an appeal
  Ref<Image> fade_;       // covers the stage, behind the notes
};
}  // namespace Live
