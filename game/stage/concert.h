// The root of the stage, with dancers, camera and scenery below it. It shows whatever song it is given:
//
//   concert->Follow(core->scoreEngine, [] { return Now.music; });
#pragma once

#include "engine/canvas.h"
#include "engine/frame.h"
#include "game/live/stage_moment.h"

namespace Live {
using namespace engine;

class Concert : public InGame::StageMoment {
  FIELDS_OF(Concert, InGame::StageMoment, fade_, flash_)

 public:
  void Awake() override;
  void Update() override;
  void SetPause(bool isPaused);  // hair and confetti stay in the air as they are

 private:
  Color flash_ = kWhite;  // fills the picture between a dance and an appeal
  Ref<Image> fade_;       // covers the stage, behind the notes
};
}  // namespace Live
